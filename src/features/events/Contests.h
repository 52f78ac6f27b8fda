// STAND-IN
// What the events ask of the server's contests. The server lists none; a test can read what was asked.
#pragma once
#include "features/events/EventDef.h"
#include "features/events/RoundFlowManager.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationType.h"

namespace game {

class Contests : public rt::Object {
public:
    static constexpr rt::Name NAME = "Contests";
    using Answer = std::function<void(const rt::Value&)>;
    static Contests& instance() { return Singleton::service<Contests>(); }
    static void note(std::string_view what) { instance().asked.emplace_back(what); }

    void getEvents(Answer success) { answer(std::move(success), events); }
    void getLeaderboards(Answer success) { answer(std::move(success), leaderboards); }

    // Versus and teams
    void getGroup(const EventDef&) { note("getGroup"); }
    void updateScore(const EventDef&) { note("updateScore"); }
    void calculateRewards(const EventDef&) { note("calculateRewards"); }
    void processFinalRewards(const EventDef&) { note("processFinalRewards"); }  // tells the server
    std::vector<rt::Value> awardUnclaimedMilestonesRewards(const std::string& eventId) {
        return std::exchange(unclaimed[eventId], {});
    }
    void showDelayedRewardsPopup(const std::string& /*eventId*/, const rt::Value& milestone) {
        Singleton::rewardGeneralSystem().showPopup({parseGSReward(milestone)});
    }

    // Leaderboards
    void fetchTopUsers(const EventDef&) { note("fetchTopUsers"); }
    void updateUser(const EventDef&) { note("updateUser"); }
    void getRewards(const EventDef&) { note("getRewards"); }
    void awardFinalRewards(const EventDef&) { note("awardFinalRewards"); }
    void awardMilestoneRewards(const EventDef&, Rewarder::GoalShow) { note("awardMilestoneRewards"); }

    // Rivals on this device
    void initPVP(const EventDef&) { note("initPVP"); }
    void calculateFinalRewards(const EventDef&) { note("calculateFinalRewards"); }

    // For a test
    rt::Value events = rt::Value::object({{"events", rt::Value::object()}});
    rt::Value leaderboards = rt::Value::object({{"leaderboards", rt::Value::object()}});
    std::map<std::string, std::vector<rt::Value>> unclaimed;  // milestones, by event
    std::vector<std::string> asked;

private:
    void answer(Answer success, const rt::Value& list) {
        afterMs(0, [success = std::move(success), list] { success(list); });
    }
};

class CollectorFlowManager : public rt::Object {
public:
    explicit CollectorFlowManager(const EventDef&) {}
    void saveFlow() { Contests::note("saveFlow"); }
    void betFlow() { Contests::note("betFlow"); }
    void playFlow() { Contests::note("playFlow"); }
    void playFlowAtHome() {
        once(Singleton::notificationDispatcher(), NotificationType::SCREEN_UNBLOCK, [this] { playFlow(); });
    }
};

class BattleRoyalRoundsFlowManager : public RoundFlowManager {
public:
    using RoundFlowManager::RoundFlowManager;
    int getRoundIdOfDisqualifiedUser() const { return roundOfDisqualification; }
    int roundOfDisqualification = -1;  // for a test
};

class TeamVsTeamFlowManager : public RoundFlowManager {
public:
    using RoundFlowManager::RoundFlowManager;
    bool timesUpPopupShown = false;
};

}  // namespace game
