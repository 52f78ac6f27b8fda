// STAND-IN
// The modules of a live event, as far as the level's popups ask about them. None has rules of its own.
#pragma once
#include "features/events/EventGoalDef.h"

namespace game {

// A path of nodes, each a level.
struct EventMiniMapDef {
    std::vector<EventGoalDef> goals;
    std::string dispLayout;
    std::string currency = "life";  // or "key"
    bool saveProgress = true;       // else a loss leads back to the first node
    std::string hardLevels;         // the hard node's marker; without one there is no such node
    static const rt::FieldList& fields();
};

struct EventWinStreakDef {
    std::string rewardPoolID;
    std::vector<EventGoalDef> goals;
    static const rt::FieldList& fields();
};

struct EventTerritoryDef {
    std::vector<EventGoalDef> goals;
    static const rt::FieldList& fields();
};

struct EventLogInDef {
    std::vector<EventGoalDef> goals;
    static const rt::FieldList& fields();
};

struct EventEocDef {
    std::vector<EventGoalDef> goals;
    static const rt::FieldList& fields();
};

struct EventFakePvpDef {
    std::vector<EventGoalDef> scoreGoals;
    rt::Value quest;
    int showPvpLevel = -1;  // the leaderboard opens once so many goals are completed
    static const rt::FieldList& fields();
};

// A pot that each win multiplies and a loss empties.
struct EventPointCollectorDef {
    int pointsMinCap = 0;
    int pointsMaxCap = 0;
    int pointsMultiplier = 0;
    int totalPoints = 0;
    int pointsAccumulated = 0;
    static const rt::FieldList& fields();
};

struct EventPvpModule {
    std::vector<EventGoalDef> milestoneRewards;
    bool weekendLeagueDisqualified = false;
    static const rt::FieldList& fields();
};

struct EventLeaderboardModule {
    std::vector<EventGoalDef> milestoneRewards;
    static const rt::FieldList& fields();
};

struct EventCollectionModule {
    rt::Value quest;
    std::vector<double> pointSystem;  // what a win pays at each step of a streak
    bool loadFromSavedData = false;
    static const rt::FieldList& fields();
};

struct PlainEventModule {
    static const rt::FieldList& fields();
};
struct EventMysteryBoxDef : PlainEventModule {};
struct EventCompositeDef : PlainEventModule {
    std::vector<std::string> eventsIds;
};
struct EventTvtModule : PlainEventModule {};
struct EventRoundsModule : PlainEventModule {};

// The time in which a player registers for the league.
struct PreEventDef {
    double endTime = 0;
    int maxAmountOfKeysToHave = 0;
    static const rt::FieldList& fields();
};

}  // namespace game
