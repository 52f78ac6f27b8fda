#include "features/hub/badges/BadgesScheduler.h"

namespace game {
namespace {

struct PlayedType {
    std::string_view type;
    double seconds;
};

constexpr PlayedType PLAYED_TYPES[] = {
    {BadgesScheduler::BEHAVIOUR_IN, BadgesScheduler::IN_ANIMATION_TIME},
    {BadgesScheduler::BEHAVIOUR_FLOATING_PARTICLES, BadgesScheduler::PARTICLES_ANIMATION_TIME},
    {BadgesScheduler::BEHAVIOUR_NOTIFICATION, BadgesScheduler::NOTIFICATIONS_ANIMATION_TIME},
};

}  // namespace

void BadgesScheduler::executeBehaviours(rt::Action continueWithFlow) {
    _continueWithFlow = std::move(continueWithFlow);
    after(BEGIN_DELAY, [this] { playFrom(0); });
}

void BadgesScheduler::playFrom(std::size_t step) {
    for (; step < std::size(PLAYED_TYPES); ++step) {
        bool played = false;
        for (const std::unique_ptr<IBadgeBehaviour>& behaviour : _scheduled) {
            if (behaviour->getType() != PLAYED_TYPES[step].type) continue;
            behaviour->trigger();
            played = true;
        }
        if (played) return void(after(PLAYED_TYPES[step].seconds, [this, step] { playFrom(step + 1); }));
    }
    if (_continueWithFlow) std::exchange(_continueWithFlow, nullptr)();
}

}  // namespace game
