// Everything that was reached is paid, at the first opportunity
//
// When a goal is reached, it is saved in the event's record together with its rewards, because the event may
// be gone before the player comes back. `settle` pays these rewards, and the final prize once the result is
// known. It may run any number of times: it is called by popups before they show prizes, at each arrival at
// home, after the server's response, at the event's end, and before a record is cleared. What it has paid
// stays in UnseenPrizes until a chest, a popup or home has shown it.
//
// A goal is marked as paid just before the payment, in the same frame, because a reward may change the
// event's record.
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
    static constexpr std::string_view COMPLETE = "COMPLETE";  // the goal id for the whole event
    static constexpr double SECONDS_AN_EFFECT = 6;
    using Progress = UserEventProgressVO;
    using GoalIds = std::vector<std::string>;

    // ---- paying ----
    static bool note(const EventDef&, Progress&);  // adds goals just reached; true if the record has changed
    GoalIds settle(const EventDef&);               // returns the goals that it has paid
    void settleAll();                              // even for events that the device no longer knows
    static RewardDef prizeOfTheDay();
    static void noteDailyChallenge(const EventDef&, Progress& ofTheChallenge);
    void payDailyChallenge(const EventDef&);                             // on a tap, or at the end of the day
    Rewards claimGoalRewards(const EventDef&, std::string_view goalId);  // the caller shows these rewards

    // ---- showing; the functions that take an EventDef call `settle` first ----
    void checkForEventRewards(const EventDef&);  // shows the prizes in popups
    void showMilestones(const EventDef&);        // opens a chest for each prize, one after the other
    // Opens a chest for each prize, and then celebrates the event if it is completed. Always sends
    // "rewardAnimationFinished" afterwards, even if there was nothing to show.
    void showReward(const EventDef&, double duration = SECONDS_AN_EFFECT,
                    MinimapEventLevelFlowManager* minimapFlowManager = nullptr);
    bool isShowing() const { return _show.active(); }  // until "rewardAnimationFinished"
    GoalIds goalsToShow(const EventDef&);
    static void openChest(const std::string& eventId, const std::string& goalId, double durationScale = 1);

    // ---- the end of a contest ----
    struct FinalResult {
        Rewards rewards;
        int rank = 0, score = 0;   // the winner's rank is 0
        std::optional<int> round;  // only for a league: the round that these rewards are for
    };
    static std::optional<FinalResult> finalResultOf(const EventDef&);  // no value until the result is known
    bool payEnding(const EventDef&);                                   // true if everything is paid
    void showEnding(const EventDef&, RewardShow = {});                 // call it after the payment
    static void noteEndingAsShown(const EventDef&);  // also tells the server that it was paid
    // Undoes the end of an event that is running after all: the clock was ahead, or the event has been
    // extended.
    static void takeBackEnding(const EventDef&);

    // The key for claiming an event's prize. It is the same for all popups that offer the prize.
    static std::string claimOf(std::string_view eventId, std::string_view prize) {
        return std::string(CLAIMS).append(eventId).append("/").append(prize);
    }
    static std::string finalClaimOf(std::string_view eventId) { return claimOf(eventId, "final"); }
    static std::string_view eventOfClaim(std::string_view key);  // empty for claims of other features

private:
    static constexpr std::string_view CLAIMS = "event/";
    GoalIds payRecord(const std::string& recordId, const EventDef* = nullptr);  // pays its prizes

    rt::Handle _show;
};

}  // namespace game
