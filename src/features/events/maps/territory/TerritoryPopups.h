// The popups around the market.
#pragma once
#include "features/events/popups/EventIntroPopup.h"
#include "features/level/popups/classic/LevelCompletedBasePopup.h"

namespace game {

// Introduces the event. When the popup opens for the first time, the help follows.
class EventTerritoryIntroPopup : public EventIntroPopup {
public:
    static constexpr rt::Name NAME = "EventTerritoryIntroPopup";
    explicit EventTerritoryIntroPopup(const EventDef& event)
        : EventIntroPopup(event, {.defaultLayout = "wet_event_intro_popup", .popupName = NAME}) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    std::array<rt::TextField*, 3> _chestTexts{};
    rt::Container *_spidersContainer = nullptr, *_rewardContainer = nullptr;
};

class EventTerritoryHelpPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventTerritoryHelpPopup";
    // Where the help was opened. On the map, page 2 opens at once; after the introduction, it is queued.
    enum class From { Map, Intro };
    explicit EventTerritoryHelpPopup(const EventDef& event, From from = From::Map,
                                     std::string_view layoutName = "food_truck_wars_ftue_01_popup",
                                     rt::Name popupName = NAME)
        : EventPopup(popupName, layoutName, event, BackKey::Closes), _from(from) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    virtual void onGo();

    From _from;
    ContainerButton *_closeButton = nullptr, *_goButton = nullptr;
};

class EventTerritoryHelp02Popup : public EventTerritoryHelpPopup {
public:
    static constexpr rt::Name NAME = "EventTerritoryHelp02Popup";
    explicit EventTerritoryHelp02Popup(const EventDef& event)
        : EventTerritoryHelpPopup(event, From::Map, "food_truck_wars_ftue_02_popup", NAME) {}

private:
    void onGo() override { closePopUp(); }
};

// Shows the prizes for the three goals of this round.
class EventTerritoryRewardInfoPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventTerritoryRewardInfoPopup";
    explicit EventTerritoryRewardInfoPopup(const EventDef& event)
        : EventPopup(NAME, "event_territory_rewards_info_popup", event, BackKey::Closes) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showRewards(const rt::Container& prize, Rewards);

    ContainerButton *_playBtn = nullptr, *_button_close = nullptr;
    std::array<rt::Container*, 3> _prizes{};
    std::array<rt::TextField*, 3> _goalAmounts{};
};

// Opens when the player has won a stall. It leads back to the market, or home if the player closes it or the
// event is over.
class EventTerritoryCompletePopup : public LevelCompletedBasePopup {
public:
    static constexpr rt::Name NAME = "EventTerritoryCompletePopup";
    EventTerritoryCompletePopup(LevelResult, const EventDef&);

    void onExit() override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onNextButton() override;
    void onExitCallback() override;

    const std::string _eventId;
    bool _toTheMarket = false;
    rt::Container* _spidersContainer = nullptr;
};

}  // namespace game
