#pragma once
#include "features/events/race/RaceRound.h"
#include "runtime/display/Image.h"
#include "runtime/layout/Binder.h"
#include "ui/ContainerButton.h"

namespace game {

class SkelrigElement;

// The five lanes of the race, ordered by racer id. Each has a wake that grows with the racer's progress, the
// boat at the top of the wake, and the portrait at its bottom. The three leading boats have medals.
class RaceLanes : public rt::Object {
public:
    static constexpr int COUNT = RaceEventConst::NUMBER_OF_COMPETITORS;
    using Progress = std::array<double, COUNT>;  // shares of the track
    struct Pace {
        double playerSeconds, botSeconds;
    };
    static constexpr Pace AT_ONCE{0, 0};

    void bind(rt::Binder&);
    void measure();  // call it before anything is shown

    void show(const Progress&);
    void sailTo(const Progress&, Pace);
    void setMedals(const std::vector<int>& positions, Pace = AT_ONCE);  // by racer
    void startBubbles();
    ContainerButton& medal(int place) { return *_medals[place]; }

    void showAvatars(const RaceRoundWithBots&);
    void hideRivals(std::string_view playerAvatar, std::string_view hiddenAvatar);
    void revealRivals(const RaceRoundWithBots&, rt::Action revealed);

private:
    struct Lane {
        rt::Container* bar = nullptr;
        rt::DisplayObject *wake = nullptr, *foam = nullptr;
        SkelrigElement* boat = nullptr;
        double progress = 0;
    };
    float topOf(const Lane&) const;
    float medalHeight(const Lane&) const;
    void showAvatar(int racer, std::string_view asset);
    void bubble(rt::DisplayObject& drop, int lane);

    std::array<Lane, COUNT> _lanes;
    std::array<ContainerButton*, RaceEventConst::PODIUM_SIZE> _medals{};
    rt::Container *_userPositions = nullptr, *_avatarContainer = nullptr;
    float _fullHeight = 0;
};

}  // namespace game
