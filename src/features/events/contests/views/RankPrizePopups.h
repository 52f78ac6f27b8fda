// The popups that list a contest's prizes by rank.
#pragma once
#include "features/events/contests/views/CheckRewardsPopup.h"
#include "features/events/popups/EventPopup.h"

namespace game {

class RewardElement;

// Calls `onLeaving` when the player closes the popup, except with the back key.
class RankingInfoPopup : public EventPopup {
public:
    void onExit() override;

protected:
    RankingInfoPopup(rt::Name popupName, const EventDef&, std::function<void()> onLeaving);
    void bind(rt::Binder&) override;
    void init() override;

    rt::ScrollContainer* _scrollContainer = nullptr;

private:
    std::function<void()> _onLeaving;
    ContainerButton *_button_close = nullptr, *_playBtn = nullptr;
};

// Shows the tiers in the blocks of the layout, the last tier first.
class EventLeaderboardHelpPopup : public RankingInfoPopup {
public:
    static constexpr rt::Name NAME = "EventLeaderboardHelpPopup";
    explicit EventLeaderboardHelpPopup(const EventDef& event, std::function<void()> onLeaving = {})
        : RankingInfoPopup(NAME, event, std::move(onLeaving)) {}

private:
    void init() override;
    static void showRewards(const rt::Container& block, const Rewards&);
};

// Shows the tiers in a list, the winner first.
class EventLeaderBoardHelpPopupV2 : public RankingInfoPopup {
public:
    static constexpr rt::Name NAME = "EventLeaderBoardHelpPopupV2";
    explicit EventLeaderBoardHelpPopupV2(const EventDef& event, std::function<void()> onLeaving = {})
        : RankingInfoPopup(NAME, event, std::move(onLeaving)) {}

private:
    void init() override;
};

// Fills the containers of a popup with prizes, in the layouts that the event names.
class ContestRewardsPopup : public CheckRewardsPopup {
protected:
    ContestRewardsPopup(const EventDef& event, std::string_view layoutName, rt::Name popupName)
        : CheckRewardsPopup(event, layoutName, popupName), _event(event) {}

    std::vector<int> getRanks() const override;
    void setRewardsContainer() override;
    void setMilestoneContainer() override;
    void addRewards(rt::ScrollContainer*, const Rewards&);
    RewardElement& addReward(rt::ScrollContainer&, const RewardDef&, std::string_view popupKey);

    const EventDef _event;
};

class PVPCheckRewardsPopup : public ContestRewardsPopup {
public:
    static constexpr rt::Name NAME = "PVPCheckRewardsPopup";
    explicit PVPCheckRewardsPopup(const EventDef& event)
        : ContestRewardsPopup(event, "event13_events_check_rewards_popup", NAME) {}
};

}  // namespace game
