// Who leads in an event beyond the end of the map, and what the ranks are paid.
#pragma once
#include "features/events/ContestViews.h"
#include "features/rewards/CheckRewardsPopup.h"

namespace game {

class RewardElement;

class EoCLeaderBoardPopup : public GSLeaderboardPopup {
public:
    static constexpr rt::Name NAME = "EoCLeaderBoardPopup";
    explicit EoCLeaderBoardPopup(const EventDef& event) : GSLeaderboardPopup(NAME, event) {}

private:
    std::vector<Contestant> getUsers() const override { return board().users; }
    std::optional<Contestant> getUser() const override { return board().user; }
    EventLeaderboardModule board() const { return _event.leaderboard.value_or(EventLeaderboardModule{}); }
};

// The prizes of a leaderboard's ranks.
class BoardRewardsPopup : public CheckRewardsPopup {
protected:
    BoardRewardsPopup(const EventDef&, std::string_view layoutName, rt::Name popupName);
    void setRewardsContainer() override;
    RewardElement& addReward(rt::ScrollContainer&, const RewardDef&, const std::string& layout);

    const EventDef _event;
    const EventLeaderboardModule _board;
};

class AfterPartyCheckRewardsPopup : public BoardRewardsPopup {
public:
    static constexpr rt::Name NAME = "AfterPartyCheckRewardsPopup";
    explicit AfterPartyCheckRewardsPopup(const EventDef& event)
        : BoardRewardsPopup(event, "afterParty_event_check_rewards_popup", NAME) {}

private:
    void setMilestoneContainer() override;
};

class DizzyOffCheckRewardsPopup : public BoardRewardsPopup {
public:
    static constexpr rt::Name NAME = "DizzyOffCheckRewardsPopup";
    explicit DizzyOffCheckRewardsPopup(const EventDef& event)
        : BoardRewardsPopup(event, "event_dizzyOff_check_rewards_popup", NAME) {}

private:
    std::vector<int> getRanks() const override { return _board.rankPlacement; }
};

// The race for the finish is decided, or a legend's title has changed hands.
class DizzyOffLeaderboardAchievementPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "DizzyOffLeaderboardAchievementPopup";
    DizzyOffLeaderboardAchievementPopup(const EventDef& event, Contestant who)
        : EventPopup(NAME, event.layoutOf("achieve", "event_dizzyOff_legend_win_popup"), event,
                     BackKey::Closes),
          _who(std::move(who)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    bool isThePlayer() const;
    const EventDef& origin() const;
    void showRace();
    void showLegend();
    void showRank();
    void showSubscriberFrame();

    Contestant _who;
    rt::TextField *_header = nullptr, *_title = nullptr, *_message = nullptr, *_buttonText = nullptr;
    rt::TextField *_playerName = nullptr, *_rank = nullptr, *_score = nullptr;
    rt::Image *_portrait = nullptr, *_icon = nullptr, *_ribbon = nullptr, *_chest = nullptr;
    rt::DisplayObject *_winBackground = nullptr, *_loseBackground = nullptr, *_ribbonFirst = nullptr;
    std::array<rt::DisplayObject*, 3> _subscriberFrame{};
    ContainerButton *_playBtn = nullptr, *_button_close = nullptr;
};

}  // namespace game
