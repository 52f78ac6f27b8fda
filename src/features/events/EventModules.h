// STAND-IN
// The modules of contests, as far as the rest of the game asks about them. They have no rules, and
// know of the other players only what their entry says. A record joins an event's rules by deriving from
// EventModule.
#pragma once
#include "features/events/EventGoalDef.h"

namespace game {

struct EventDef;

// One player of a contest.
struct Contestant {
    std::string id, name, asset;  // `asset` is the portrait
    int rank = 0;                 // from 0
    double score = 0, initialVal = 0;
    std::string origin;  // the event whose list it is from
    double subscriptionEnd = 0;
    bool weekendLeagueDisqualified = false;
    static const rt::FieldList& fields();
};

// What all contests have.
struct Standings {
    std::optional<Contestant> user;  // none until the server has placed the player
    std::vector<Contestant> users;   // the best first
    std::vector<int> rankPlacement;  // the last rank of each bracket
    std::vector<float> positions;    // of the two ends of the bar after a win
    std::vector<EventGoalDef> milestoneRewards;
    std::vector<EventGoalDef> rankRewards;  // by bracket; `amount` is its last rank
    std::optional<Rewards> finalRewards;    // none until they are known

    Rewards getRewardsForRank(int rank) const;
    static const rt::FieldList& fields();
};

struct EventPvpModule : Standings {
    bool realResponse = false;  // the standings are the server's, and not remembered ones
    static const rt::FieldList& fields();
};

struct EventTvtModule : Standings {
    std::string groupId;
    std::vector<std::string> opponentsIds;
    std::vector<Contestant> opponents;
    std::size_t getGroupIndex(std::string_view id) const {  // among all, sorted
        return std::size_t(groupId < id) +
               std::ranges::count_if(opponentsIds, [id](auto& other) { return other < id; });
    }
    static double getScoreFromUsers(const std::vector<Contestant>&);
    bool isWinning() const { return getScoreFromUsers(users) > getScoreFromUsers(opponents); }
    static const rt::FieldList& fields();
};

struct EventLeaderboardModule : Standings {
    double endScore = 0;  // whoever reaches it first ends the contest
    bool hasEnded = false;
    int groupSize = 0;
    static const rt::FieldList& fields();
};

// A contest whose rivals live on this device.
struct EventFakePvpDef : Standings {
    std::vector<EventGoalDef> scoreGoals;
    rt::Value questObject;
    int showPvpLevel = -1;  // the leaderboard opens once so many goals are completed
    bool addFakeTimeScores = false;
    double fakeScoreTime = 0, percentageToFake = 0;
    int minFakeTimeScore = 0, maxFakeTimeScore = 0;
    static const rt::FieldList& fields();
};

}  // namespace game
