#pragma once
#include "features/events/contests/Standings.h"

namespace game {

// A collection event's contest. Seats that the server's group leaves empty, and all of them without a server,
// are filled on this device: those rivals live in the player's record. Every score begins at 1.
struct EventFakePvpDef : Standings {
    static constexpr std::string_view FINAL_REWARD = "pvpRewards";

    int groupSize = 25;
    int showPvpLevel = -1;  // a map opens the leaderboard once so many goals are completed
    rt::Value questObject;
    rt::Value collection;  // {quests: [{questType, target}], baseTime}: they take turns
    bool mapLevelsOnly = false;
    std::vector<EventGoalDef> goals;  // by rank, the widest first; `amount` is the worst rank that earns it
    std::vector<EventGoalDef> scoreGoals;

    // The rivals gain after a level, and when the game starts; each only if a draw is above
    // `percentageToFake`.
    bool addFakeScores = true, addFakeTimeScores = true;
    int minFakeScore = 0, maxFakeScore = 10, minFakeTimeScore = 0, maxFakeTimeScore = 10;
    double fakeScoreTime = 1000, percentageToFake = 0.5, boosterBotPurchaseChance = 0;

    void belongTo(const EventDef&);
    const std::vector<EventGoalDef>& parsedGoals() const { return _rankGoals.get(); }
    const std::vector<EventGoalDef>& parsedScoreGoals() const { return milestoneRewards(); }
    Rewards getRewardsForRank(int rank) const override;

    // The whole group, the best first: those of the server's group, those who were in it before, and rivals.
    GSUsers processUsers(const EventDef&, const rt::Value& usersById, const std::string& playerId) const;
    void calculateFinalRewards(const GSUsers& ranked);

    bool shouldDisplayBadge(const EventDef&, const Progress&) const override { return true; }
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onWinGrown(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();

private:
    void setQuest(const EventDef&);
    std::optional<double> scoreAfter(const EventDef&, const PlayedLevel&) const;  // none: it does not count
    void setScore(Progress&, double score) const;
    void growFakeUsers(const EventDef&, Progress&) const;
    rt::Value addFakeUsers(Progress&, const rt::Value& usersById, const std::string& playerId) const;

    ValidatedGoals _rankGoals;
};

}  // namespace game
