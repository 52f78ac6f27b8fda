#pragma once
#include "features/events/contests/Standings.h"

namespace game {

// A collection event's contest. If the server's group is not full, or there is no server, this device fills
// it with invented rivals, who are saved in the player's record. Every score starts at 1.
struct EventFakePvpDef : Standings {
    static constexpr std::string_view FINAL_REWARD = "pvpRewards";

    int groupSize = 25;
    int showPvpLevel = -1;  // the map opens the leaderboard from this many completed goals on
    rt::Value questObject;
    rt::Value collection;  // {quests: [{questType, target}], baseTime}: each run uses the next quest
    bool mapLevelsOnly = false;
    std::vector<EventGoalDef> goals;  // by rank; `amount` is the last rank with that prize
    std::vector<EventGoalDef> scoreGoals;

    // The rivals get points after each level. A start of the game gives them more, but at most once in
    // `fakeScoreTime` milliseconds. Despite its name, `percentageToFake` is a rival's chance to get none.
    bool addFakeScores = true, addFakeTimeScores = true;
    int minFakeScore = 0, maxFakeScore = 10, minFakeTimeScore = 0, maxFakeTimeScore = 10;
    double fakeScoreTime = 1000, percentageToFake = 0.5, boosterBotPurchaseChance = 0;

    void belongTo(const EventDef&);
    const std::vector<EventGoalDef>& parsedGoals() const { return _rankGoals.get(); }
    const std::vector<EventGoalDef>& parsedScoreGoals() const { return milestoneRewards(); }
    Rewards getRewardsForRank(int rank) const override;

    // The whole group, best first: the server's group, as last known, and the invented rivals.
    GSUsers processUsers(const EventDef&, const rt::Value& usersById, const std::string& playerId) const;
    void calculateFinalRewards(const GSUsers& ranked);

    bool shouldDisplayBadge(const EventDef&, const Progress&) const override { return true; }
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onWinGrown(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();

private:
    void setQuest(const EventDef&);
    std::optional<double> scoreAfter(const EventDef&, const PlayedLevel&) const;  // only if the level counts
    void setScore(Progress&, double score) const;
    void growFakeUsers(const EventDef&, Progress&) const;
    rt::Value addFakeUsers(Progress&, const rt::Value& usersById, const std::string& playerId) const;

    ValidatedGoals _rankGoals;
};

}  // namespace game
