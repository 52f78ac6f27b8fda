#pragma once
#include "data/ClassRegistry.h"
#include "features/events/EventDef.h"
#include "features/hub/badges/BaseBadge.h"
#include "features/rewards/Rewarder.h"
#include "runtime/clock/TimeSource.h"

namespace game {

// The badge of a live event. While the event runs, a tap opens it. After its end, a tap collects the player's
// prizes, and the badge leaves.
class EventBaseBadge : public TimeBadge {
public:
    double getTimeLeft() const override;
    void onBadgeClicked() override;

protected:
    EventBaseBadge(std::string_view id, EventDef eventDef, rt::Ref<BadgesScheduler> scheduler)
        : TimeBadge(id, std::move(scheduler)), _eventDef(std::move(eventDef)) {}

    void setImage() override;
    void initListeners() override;
    void setTimer() override;
    double getBadgeTotalTime() const override { return _eventDef.endTime - _eventDef.startTime; }

    virtual void onClickPopup();
    virtual void onClickTimeExpired();
    virtual void showRewards() { markEndAsShown(); }
    virtual void trackBadgeClick() const { trackTap(_eventDef.type); }
    virtual void setLoadComponentsAssets() const;

    static void loadComponentAssets(const EventGoalDef&);
    static void loadRewards(const std::vector<RewardDef>&);
    // If the player has not seen the popup of the event's end, schedules a check mark.
    void hasUnshownEndPopup();
    void markEndAsShown() const;
    void tellTheEndOfTheContest() const;  // pays the prize, and shows it with the player's rank
    const EventDef& latest() const;       // as the server has it now, with its times and standings

    const EventDef _eventDef;  // as it was when the badge was made
};

// An event with a leaderboard. After its end the badge stays for a player who has scored, so that they can
// collect the prize.
class PvPBaseBadge : public EventBaseBadge {
public:
    void init() override;

protected:
    using EventBaseBadge::EventBaseBadge;

    void showRewards() override;
    void onClickPopup() override;
    void onTimeExpires() override;

private:
    void showFakeVersusRewards();
};

// An event that is played on a map of its own.
class MiniMapBaseBadge : public EventBaseBadge {
protected:
    using EventBaseBadge::EventBaseBadge;

    void trackBadgeClick() const override;
    void onClickTimeExpired() override;
};

// Makes the badge of an event. EventBadges.cpp registers the classes by the event's type and subtype, such as
// "HRE" or "PVPWL". An "LTM" event whose levels cost keys has the badge "LTMBnB".
class EventBadgeFactory {
public:
    using Classes = rt::ClassRegistry<rt::Ref<IBadge>(const EventDef&, rt::Ref<BadgesScheduler>)>;

    explicit EventBadgeFactory(rt::Ref<BadgesScheduler> scheduler) : _badgesScheduler(std::move(scheduler)) {}

    static std::string keyOf(const EventDef&);
    rt::Ref<IBadge> create(const EventDef&) const;  // null for a kind that has no badge

private:
    rt::Ref<BadgesScheduler> _badgesScheduler;
};

}  // namespace game
