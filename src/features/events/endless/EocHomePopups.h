// The main popups of the events for players at the end of the map. They open again after each level. Opening
// one makes the event's level the player's current level; leaving it restores the last level of the map.
#pragma once
#include "features/events/popups/EventIntroPopup.h"

namespace game {

// The picture and the text for a quest's goal, from "GoalVisualConfig".
struct GoalArt {
    explicit GoalArt(const EventDef&);
    void showIcon(rt::Image*) const;

    std::string icon, introLine, preLevelLine;
};

// The Lantern Party.
class EocIntroPopup : public EventIntroPopup {
public:
    static constexpr rt::Name NAME = "EocIntroPopup";
    explicit EocIntroPopup(const EventDef& event)
        : EventIntroPopup(event, {.defaultLayout = "eoc_after_party_event_intro_popup", .popupName = NAME}) {}

    void onExit() override;

private:
    void build() override;
    void bind(rt::Binder&) override;
    void init() override;
    void onPlay() override;

    ContainerButton* _buttonLeaderboard = nullptr;
    rt::TextField *_goalText = nullptr, *_scoreText = nullptr;
    rt::Image* _goalIcon = nullptr;
};

// The Fizz Cup: three leaderboards, a daily challenge and the next level.
class EOCHudPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EOCHudPopup";
    explicit EOCHudPopup(const EventDef& event)
        : EventPopup(NAME, event.layoutOf("intro", "event_dizzyOff_home_popup"), event, BackKey::Closes) {}

    void onExit() override;
    void closePopUpFromBackButton() override { onExit(); }

protected:
    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void setDailyUI();

private:
    void addTabs();
    void claimDailyChallenge();
    using News = std::vector<std::pair<rt::Ref<BaseUIBuilderPopup>, rt::Action>>;  // popup, `shown` callback
    void announceFirst(const EventDef& race, News&);
    void announceLegend(const EventDef& board, News&);

    rt::Container *_hudContainer = nullptr, *_progressBarContainer = nullptr;
    rt::DisplayObject *_dailyTimerContainer = nullptr, *_borderBackground = nullptr, *_toolTipOrlo = nullptr;
    rt::TextField *_levelNodeText = nullptr, *_dailyTimer = nullptr;
    rt::Image *_dailyChallengeIcon = nullptr, *_dailyPrize = nullptr;
    ContainerButton *_node = nullptr, *_closeButton = nullptr, *_helpButton = nullptr;
    ContainerButton *_rewardsButton = nullptr, *_claimDailyButton = nullptr;
};

}  // namespace game
