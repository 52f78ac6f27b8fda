#pragma once
#include "features/events/popups/EventPopup.h"

namespace rt {
class ScrollContainer;
}

namespace game {

class ParticleEmitter;

// The garage door opens and shows the streak's new truck. Below it are the truck's gifts for each level, and
// the other prizes of the step.
class EventWinStreakUpgradePopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventWinStreakUpgradePopup";
    explicit EventWinStreakUpgradePopup(const EventDef& event)
        : EventPopup(NAME, event.layoutOf("upgrade", "turbo_event_upgrade_popup"), event, BackKey::Closes) {}

private:
    struct Row {
        rt::Container* panel = nullptr;
        rt::ScrollContainer* list = nullptr;
    };

    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void showTruck(const EventWinStreakDef&, std::size_t tier);
    void showRewards(const EventWinStreakDef&, const Rewards&);
    void fillRow(Row&, Row& other, const Rewards&);
    void leaveOut(rt::Container& row, rt::Container& other);
    void scrollToAndFro(rt::Weak<rt::ScrollContainer>, double delay, bool toTheRight);

    std::array<rt::Image*, 3> _trucks{};
    rt::DisplayObject* _panel = nullptr;
    rt::DisplayObject* _garageDoor = nullptr;
    Row _top, _bottom;
    ContainerButton* _playBtn = nullptr;
    std::vector<rt::Ref<ParticleEmitter>> _rays;
    rt::Scope _autoScroll{*this};
};

}  // namespace game
