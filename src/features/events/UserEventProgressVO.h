#pragma once
#include "data/Record.h"

#include <functional>
#include <map>

namespace game {

// The player's way through one live event, saved under "events" and its id; every field is written every
// time. A record is a copy. Change the saved one with `edit`, which reads it afresh and so never puts back an
// older balance of keys.
struct UserEventProgressVO {
    struct TunedLevels {
        std::vector<rt::Value> levelDifficulty;
        std::vector<int> levelId;
        static const rt::FieldList& fields();
    };

    static UserEventProgressVO of(std::string_view eventId);  // all defaults if there is none
    static UserEventProgressVO from(const rt::Value& saved);
    static void edit(std::string_view eventId, const std::function<void(UserEventProgressVO&)>& change);
    void save() const;
    static bool markAsShown(std::string_view eventId, const std::string& popupMark);  // true the first time

    double getScoreForEvent(std::string_view type) const;
    void setScoreForEvent(std::string_view type, double score);
    bool hasCompleted(std::string_view goalId) const;
    bool hasClaimed(std::string_view goalId) const;
    void complete(std::string_view goalId);  // once
    bool hasShown(std::string_view popupMark) const;

    void checkForCorruptData();
    rt::Value toJSONObject() const;
    static const rt::FieldList& fields();

    std::string id;  // set to the id under which it is read
    bool newEvent = false;
    int levelIdPlayed = -1;  // still set at the game's start: that level was interrupted
    int lastWinstreakLevel = -1;
    double currentProgress = 0;      // the main counter: node, streak, levels beaten
    double previousProgress = 0;     // as last shown
    bool checkForHardClose = false;  // a level is won, but its map has not moved on
    bool lastLevelWon = false;
    int lastProgressShown = 0;
    bool goalsReset = false;
    double count = 0;  // banked points
    bool completed = false;
    int keys = 0;
    bool shownCompleted = false;
    double pvpScore = 1;
    double previousPvpScore = 1;
    bool pvpSeenLeadboard = false;
    double pvpUpdatedFakeUsers = -1;
    int eventModPosition = -1;  // which goal of the map is the hard one
    bool shownHardLevels = false;
    int territoryStatus = 0;
    double territoryTime = 0;
    int territoryRoundIndex = 0;
    bool roundPlayed = false;
    int vsGameAttempts = 0;
    int pointsCollected = 0;  // `count` and the last level's, before they are banked
    int collectorTotalPoints = 0;
    double tvtScore = 0;
    bool tvtEndOfLevel = false;
    int tvtEndOfLevelsAmount = 0;
    double collectionScore = 0;
    double previousCollectionScore = 0;
    int questIndex = -1;
    int totalResets = 0;
    bool wonLastLevel = true;
    bool oldLevelPlayed = false;
    double questBoostEndTime = 0;
    double questDuration = 0;
    bool eventShowed = false;
    bool registered = false;
    int weekendLeagueRoundId = -1;
    int currentPointSystem = 0;
    int previousRoundIndex = -1;
    int currentRoundIndex = -1;
    bool teamPicked = false;
    std::string lastGroupId;
    bool progressMade = false;
    std::vector<rt::Value> completedGoals;  // ids; a streak adds an empty object for each win
    std::vector<std::string> claimedGoals;
    std::vector<std::string> noRepetableClaimedGoals;
    rt::OrderedMap<rt::Value> prizes;   // goal -> Prize: of those that are reached and not yet paid
    std::vector<rt::Value> endingPaid;  // the goods of its final prize
    std::vector<int> playedLevels;
    std::vector<int> levelPool;
    std::vector<rt::Value> pvpFakeUsers;
    rt::OrderedMap<rt::Value> pvpRealUsers;
    std::vector<rt::Value> shownEventCheckLevels;
    std::vector<rt::Value> territoryNodes;
    std::vector<std::string> shownPopups;
    static constexpr const char* EXPLAINED = "explained";  // in `shownPopups` once one has explained it
    TunedLevels completedDTELevels;
    std::vector<int> losedDTELevels;
    std::map<int, int> levelTries;
    rt::OrderedMap<double> boosterBots;
};

}  // namespace game
