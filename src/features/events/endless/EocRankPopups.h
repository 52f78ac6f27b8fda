// The leaders of an event for players at the end of the map, and the prizes for each rank.
#pragma once
#include "features/events/contests/views/LeaderboardPopups.h"
#include "features/events/contests/views/RankPrizePopups.h"

namespace game {

class EoCLeaderBoardPopup : public GSLeaderboardPopup {
public:
    static constexpr rt::Name NAME = "EoCLeaderBoardPopup";
    explicit EoCLeaderBoardPopup(const EventDef& event) : GSLeaderboardPopup(event, NAME) {}
};

class AfterPartyCheckRewardsPopup : public ContestRewardsPopup {
public:
    static constexpr rt::Name NAME = "AfterPartyCheckRewardsPopup";
    explicit AfterPartyCheckRewardsPopup(const EventDef& event)
        : ContestRewardsPopup(event, "afterParty_event_check_rewards_popup", NAME) {}
};

class DizzyOffCheckRewardsPopup : public ContestRewardsPopup {
public:
    static constexpr rt::Name NAME = "DizzyOffCheckRewardsPopup";
    explicit DizzyOffCheckRewardsPopup(const EventDef& event)
        : ContestRewardsPopup(event, "event_dizzyOff_check_rewards_popup", NAME) {}
};

// Opens in the Fizz Cup when the race to a certain number of wins is over, and when the player gains or loses
// the title of a legend. A legend has matched the most fruit of one colour.
class DizzyOffLeaderboardAchievementPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "DizzyOffLeaderboardAchievementPopup";
    DizzyOffLeaderboardAchievementPopup(const EventDef& event, GSUserInfo who)
        : EventPopup(NAME, event.layoutOf("achieve", "event_dizzyOff_legend_win_popup"), event,
                     BackKey::Closes),
          _who(std::move(who)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    const EventDef& origin() const;
    void showRace();
    void showLegend();
    void showRank();
    void showSubscriberFrame();

    GSUserInfo _who;
    rt::TextField *_header = nullptr, *_title = nullptr, *_message = nullptr, *_buttonText = nullptr;
    rt::TextField *_playerName = nullptr, *_rank = nullptr, *_score = nullptr;
    rt::Image *_portrait = nullptr, *_icon = nullptr, *_ribbon = nullptr, *_chest = nullptr;
    rt::DisplayObject *_winBackground = nullptr, *_loseBackground = nullptr, *_ribbonFirst = nullptr;
    std::array<rt::DisplayObject*, 3> _subscriberFrame{};
    ContainerButton *_playBtn = nullptr, *_button_close = nullptr;
};

}  // namespace game
