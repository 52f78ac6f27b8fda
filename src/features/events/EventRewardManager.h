#pragma once
#include "features/rewards/Rewards.h"
#include "runtime/core/Object.h"

namespace game {

struct EventDef;
class MinimapEventLevelFlowManager;

// Pays the goals and the endings of live events. A goal is marked in the event's record in the turn in which
// it is paid, and before it: a reward may itself change that record.
class EventRewardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventRewardManager";
    static constexpr std::string_view COMPLETE = "COMPLETE";  // among goal ids: the whole event
    static constexpr double SECONDS_AN_EFFECT = 6;

    // The highest goal whose condition holds, and a leaderboard's milestones.
    void checkForEventRewards(const EventDef&, Rewarder::GoalShow = Rewarder::GoalShow::Popups);
    // One goal, for whoever shows it. An entry is empty where nothing could be given.
    Rewards claimGoalRewards(const EventDef&, std::string_view goalId);
    void claimReachedGoals(const EventDef&);  // unseen: nothing will show them any more
    // All that are reached, with a chest for each; "rewardAnimationFinished" always follows.
    void showReward(const EventDef&, double duration = SECONDS_AN_EFFECT,
                    MinimapEventLevelFlowManager* minimapFlowManager = nullptr);

    void showMilestones(const EventDef&);  // pays all that a versus event owes; their chests come one by one

    // ---- the end of a contest ----
    struct FinalResult {
        Rewards rewards;
        int rank = 0, score = 0;  // the winner's rank is 0
    };
    static std::optional<FinalResult> finalResultOf(const EventDef&);  // none until it is known
    // The one key under which an event's final prize is claimed, by whoever offers it.
    static std::string claimOf(std::string_view eventId, std::string_view prize) {
        return std::string(CLAIMS).append(eventId).append("/").append(prize);
    }
    static std::string finalClaimOf(std::string_view eventId) { return claimOf(eventId, "final"); }
    static std::string_view eventOfClaim(std::string_view key);  // empty for any other claim
    bool payEnding(const EventDef&);  // true if nothing is owed any more

private:
    static constexpr std::string_view CLAIMS = "event/";
};

}  // namespace game
