// The small popups around an event's map.
#pragma once
#include "features/events/popups/EventIntroPopup.h"

namespace game {

// Shows the prize of one goal. If the index is too high, it shows the last goal.
class EventRewardInfoPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventRewardInfoPopup";
    EventRewardInfoPopup(const EventDef&, int goalIndex);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;

    int _goalIndex;
    ContainerButton *_playBtn = nullptr, *_closeBtn = nullptr, *_button_close = nullptr;
    rt::Container* _rewardContainer = nullptr;
    rt::DisplayObject *_bubbleDecoration = nullptr, *_bubbleDecorationPos = nullptr;
};

// Announces that one of the nodes is hard now.
class EventHardLevelsPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventHardLevelsPopup";
    explicit EventHardLevelsPopup(const EventDef& event)
        : EventPopup(NAME, event.layoutOf("hardLevels", "halloween_quorvel_appears_popup"), event,
                     BackKey::Ignored) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    ContainerButton* _playBtn = nullptr;
};

// Announces that the map starts a second time.
class EventRerunPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventRerunPopup";
    explicit EventRerunPopup(const EventDef&, rt::Action closeCallback = nullptr);

private:
    void bind(rt::Binder&) override;
    void init() override;

    ContainerButton* _okayBtn = nullptr;
};

// An introduction that lists the last goal's prizes.
class EventWetIntroPopup : public EventIntroPopup {
public:
    static constexpr rt::Name NAME = "EventWetIntroPopup";
    explicit EventWetIntroPopup(const EventDef& event)
        : EventIntroPopup(event, {.defaultLayout = "wet_event_intro_popup", .popupName = NAME}) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    rt::Container *_rewardContainer = nullptr, *_spidersContainer = nullptr;
};

}  // namespace game
