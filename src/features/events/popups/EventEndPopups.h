#pragma once
#include "features/events/popups/EventPopup.h"

namespace rt {
class Group;
}

namespace game {

class RewardElement;

// Shows the player's place in the final ranking, after the prize has been paid. For a team event, it shows
// instead that the round's map is complete, and resets the map for the next lap.
class EventEndPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventEndPopup";
    explicit EventEndPopup(const EventDef& event)
        : EventPopup(NAME,
                     event.layoutOf("end", event.tvt ? "team_event_end_popup" : "event13_event_end_popup"),
                     event, BackKey::Ignored) {}

    void onExit() override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    const EventGoalDef* tierReached() const;
    void showTier(const EventGoalDef&, const GSUserInfo& player);
    void showRankBadge(int position);
    void showTeams();

    ContainerButton* _playBtn = nullptr;
    rt::TextField *_score = nullptr, *_rank = nullptr, *_rankName = nullptr;
    rt::Image *_portrait = nullptr, *_icon = nullptr;
    rt::Container *_rewardContainer = nullptr, *_leaderboardItem = nullptr, *_team_vs_team_score = nullptr;
};

// Shows a contest's final prize, one reward at a time or all at once. The whole prize is paid at the first
// tap; the device remembers which rewards have not been shown yet.
class EventEndRewardsPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventEndRewardsPopup";
    explicit EventEndRewardsPopup(const EventDef&, Rewards = {});  // by default the contest's rewards
    static std::optional<Rewards> pendingRewardsOf(const std::string& eventId);

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    enum HintStep { AtAReward, AtTheButton, NoHint };

    void build() override;
    void bind(rt::Binder&) override;
    void init() override;
    void showRank();
    void showRewards();
    void showHint();
    void onRewardTapped(const RewardElement*);
    bool pay() const;
    Rewards givenFor(const Rewards&) const;
    void remember(std::optional<Rewards>) const;

    Rewards _rewards;
    std::vector<RewardElement*> _elements;
    rt::Weak<rt::DisplayObject> _hand;
    bool _isSettled = false;
    ContainerButton* _claimButton = nullptr;
    rt::TextField *_rankText = nullptr, *_title = nullptr, *_verdict = nullptr, *_hint = nullptr;
    rt::Group* _layoutGroup = nullptr;
};

}  // namespace game
