#pragma once
#include "runtime/core/Object.h"

#include <memory>
#include <vector>

namespace game {

// One effect of a badge, to be played now or when the scheduler comes to its type.
class IBadgeBehaviour {
public:
    virtual ~IBadgeBehaviour() = default;
    virtual std::string_view getType() const = 0;
    virtual bool canBeRepeated() const = 0;
    virtual void trigger() = 0;
};

// Plays the entry effects of all badges of a page together, one kind after the other: new badges slide in,
// gains fly onto them, marks pop up.
class BadgesScheduler : public rt::Object {
public:
    static constexpr std::string_view BEHAVIOUR_IN = "inBehaviour";
    static constexpr std::string_view BEHAVIOUR_PLACED = "placedBehaviour";
    static constexpr std::string_view BEHAVIOUR_FLOATING_PARTICLES = "floatingParticlesBehaviour";
    static constexpr std::string_view BEHAVIOUR_NOTIFICATION = "notificationBehaviour";
    static constexpr std::string_view BEHAVIOUR_HURRYUP = "hurryUpBehaviour";
    static constexpr std::string_view BEHAVIOUR_OUT = "outBehaviour";

    static constexpr double BEGIN_DELAY = 1;
    static constexpr double IN_ANIMATION_TIME = 1.7, PARTICLES_ANIMATION_TIME = 2.2;
    static constexpr double NOTIFICATIONS_ANIMATION_TIME = 0.8;

    void scheduleBehaviour(std::unique_ptr<IBadgeBehaviour> behaviour) {
        _scheduled.push_back(std::move(behaviour));
    }
    void executeBehaviours(rt::Action continueWithFlow);
    void dispose() { endScopes(); }  // the callback is then never called

private:
    void playFrom(std::size_t step);

    std::vector<std::unique_ptr<IBadgeBehaviour>> _scheduled;
    rt::Action _continueWithFlow;
};

}  // namespace game
