// Whatever was reached is paid, at the first opportunity
//
// A goal that is reached is noted in the event's record, with what it brings: the event may be gone before
// the player is back. `settle` pays what is noted there, and the final prize once the result is known. It may
// run any number of times, and does: popups call it before they show prizes; so do each arrival at home, the
// server's answer, the event's end, and any code that is about to clear a record. What it has paid waits
// among the UnseenPrizes until a chest, a popup or home has shown it.
//
// A goal is marked as paid in the same frame as its payment, and before it: a reward may change that record.
#pragma once
#include "features/rewards/Rewards.h"
#include "runtime/core/Object.h"

namespace game {

struct EventDef;
struct UserEventProgressVO;
class MinimapEventLevelFlowManager;

class EventRewardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventRewardManager";
    static constexpr std::string_view COMPLETE = "COMPLETE";  // among goal ids: the whole event
    static constexpr double SECONDS_AN_EFFECT = 6;
    using Progress = UserEventProgressVO;
    using GoalIds = std::vector<std::string>;

    // ---- paying ----
    static bool note(const EventDef&, Progress&);  // true if it has changed the record
    GoalIds settle(const EventDef&);               // returns the goals that it has paid
    void settleAll();                              // also of events that the device no longer knows
    static RewardDef prizeOfTheDay();
    static void noteDailyChallenge(const EventDef&, Progress& ofTheChallenge);
    void payDailyChallenge(const EventDef&);  // on the player's request, or at the day's end
    Rewards claimGoalRewards(const EventDef&, std::string_view goalId);  // for callers that show them at once

    // ---- showing: what is reached is settled first ----
    void checkForEventRewards(const EventDef&);  // in popups
    void showMilestones(const EventDef&);        // with a chest for each, one by one
    // The same, and the end of the event; "rewardAnimationFinished" always follows.
    void showReward(const EventDef&, double duration = SECONDS_AN_EFFECT,
                    MinimapEventLevelFlowManager* minimapFlowManager = nullptr);
    bool isShowing() const { return _show.active(); }  // until that message
    GoalIds goalsToShow(const EventDef&);
    static void openChest(const std::string& eventId, const std::string& goalId, double durationScale = 1);

    // ---- the end of a contest ----
    struct FinalResult {
        Rewards rewards;
        int rank = 0, score = 0;   // the winner's rank is 0
        std::optional<int> round;  // of a league: the one that it pays for
    };
    static std::optional<FinalResult> finalResultOf(const EventDef&);  // none until it is known
    bool payEnding(const EventDef&);                                   // true if nothing is owed any more
    void showEnding(const EventDef&, RewardShow = {});                 // once it is paid
    static void noteEndingAsShown(const EventDef&);  // also tells the server that it was paid
    // For an event that runs although its end was settled: the clock was ahead, or it has been prolonged.
    static void takeBackEnding(const EventDef&);

    // The key under which an event's prize is claimed, the same for all popups that offer it.
    static std::string claimOf(std::string_view eventId, std::string_view prize) {
        return std::string(CLAIMS).append(eventId).append("/").append(prize);
    }
    static std::string finalClaimOf(std::string_view eventId) { return claimOf(eventId, "final"); }
    static std::string_view eventOfClaim(std::string_view key);  // empty for any other claim

private:
    static constexpr std::string_view CLAIMS = "event/";
    GoalIds payRecord(const std::string& recordId, const EventDef* = nullptr);  // the prizes noted there

    rt::Handle _show;
};

}  // namespace game
