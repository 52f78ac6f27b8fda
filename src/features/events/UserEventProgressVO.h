#pragma once
#include "data/Record.h"

#include <functional>
#include <map>

namespace game {

// The player's progress in one live event, saved under "events" and the event's id, always with all fields.
// This object is a copy. To change the saved record, use `edit`, which reads it again first: saving an old
// copy would undo later changes.
struct UserEventProgressVO {
    struct TunedLevels {
        std::vector<rt::Value> levelDifficulty;
        std::vector<int> levelId;
        static const rt::FieldList& fields();
    };

    static UserEventProgressVO of(std::string_view eventId);  // all defaults if there is no record
    static UserEventProgressVO from(const rt::Value& saved);
    static void edit(std::string_view eventId, const std::function<void(UserEventProgressVO&)>& change);
    void save() const;
    static bool markAsShown(std::string_view eventId, const std::string& popupMark);  // true for a new mark

    double getScoreForEvent(std::string_view type) const;
    void setScoreForEvent(std::string_view type, double score);
    bool hasCompleted(std::string_view goalId) const;
    bool hasClaimed(std::string_view goalId) const;
    void complete(std::string_view goalId);  // does nothing if it is already complete
    bool hasShown(std::string_view popupMark) const;

    void checkForCorruptData();
    rt::Value toJSONObject() const;
    static const rt::FieldList& fields();

    std::string id;  // the event's id; `of` sets it
    bool newEvent = false;
    int levelIdPlayed = -1;  // if it is set when the game starts, that level was interrupted
    int lastWinstreakLevel = -1;
    double currentProgress = 0;      // the main counter: node, streak, levels beaten
    double previousProgress = 0;     // as last shown to the player
    bool checkForHardClose = false;  // a level is won, but its map has not moved on
    bool lastLevelWon = false;
    int lastProgressShown = 0;
    bool goalsReset = false;
    double count = 0;  // banked points, a territory's score, or the streak before the last loss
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
    int pointsCollected = 0;  // `count` plus the points of the last win, which may still be lost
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
    rt::OrderedMap<rt::Value> prizes;   // goal -> Prize, for goals that are reached but not yet paid
    std::vector<rt::Value> endingPaid;  // the rewards of the final prize, once it is paid
    std::vector<int> playedLevels;
    std::vector<int> levelPool;
    std::vector<rt::Value> pvpFakeUsers;
    rt::OrderedMap<rt::Value> pvpRealUsers;
    std::vector<rt::Value> shownEventCheckLevels;
    std::vector<rt::Value> territoryNodes;
    std::vector<std::string> shownPopups;
    static constexpr const char* EXPLAINED = "explained";  // in `shownPopups` after the event was explained
    TunedLevels completedDTELevels;
    std::vector<int> losedDTELevels;
    std::map<int, int> levelTries;
    rt::OrderedMap<double> boosterBots;
};

}  // namespace game
