// The definitions of quests, and the reports that give them progress.
#pragma once
#include "data/Record.h"
#include "services/config/BootstrapConfig.h"

namespace game {

// One row of a quests document, or the quest of a live event.
struct QuestVO {
    using Text = std::string_view;
    static constexpr Text BONUS_NONE = "none", BONUS_MULTIPLIER = "multiplier", BONUS_PER_SCORE = "perScore",
                          BONUS_FIXED = "fixed";

    std::string id;
    std::string postreq_id;  // the quest that follows when this one is completed
    std::string name;
    std::string description;  // a text key: %v0 is the quantity, %v1 the fruit or the world
    std::string quest_type;   // see RequirementType
    std::string difficulty;
    std::string target;
    int quantity = 0;
    int episode_num = -1;  // above 0: offered only in that world
    int min_level = 1;
    std::string loot_id;
    bool active = true;
    bool progression = false;  // levels that were won before do not count
    bool ftue = false;         // part of the very first set, and never drawn
    std::string comprate;      // the expected share of players who complete it: "45%"
    bool eoc = false;          // only for players who have won every level
    bool forEvent = false;     // only counts progress, and is never complete
    bool mapOnly = false;
    std::string miniMapRestricted;  // if set, only the levels of this live event count
    double weight = 0;

    // Progress counts more while a boost is active.
    std::string boosterBonusType{BONUS_NONE};
    double boosterBonusAmount = 0;
    double boosterBonusThreshold = 0;
    double boosterBonusPrice = 0;
    std::string boosterBonusCurrency = "coins";
    double boosterBonusTimeAd = 0;  // milliseconds
    double boosterBonusTimePurchase = 0;

    std::string method;  // of a "Currency" quest: "spend" or "add"

    std::optional<double> completionRate() const;  // percent; no value if unknown

    static QuestVO from(const rt::Value& row) { return rt::readRecord<QuestVO>(row); }
    static const rt::FieldList& fields();
    bool operator==(const QuestVO&) const = default;
};

struct GenericQuestConfig {
    rt::Value ab;
    rt::Value definitions;  // id -> row; a broken row does not affect the others

    static const rt::FieldList& fields();
};

struct QuestConfigVO : GenericQuestConfig {
    static Config<QuestConfigVO> get();  // "QuestsConfig"
};

struct QuestConfigVO2 : GenericQuestConfig {
    static Config<QuestConfigVO2> get();  // "QuestsConfigV2"
};

// The definitions of one difficulty.
struct QuestList {
    std::vector<QuestVO> progression, eoc, none;
};

// One report of progress. Every quest gets all reports.
struct QuestTracker {
    QuestTracker(int levelId, std::string_view objectType, std::string_view questType, int count = 0)
        : objectType(objectType), questType(questType), count(count), levelId(levelId) {}

    std::string objectType;  // compared with QuestVO::target
    std::string questType;
    int count;  // below 0 for currency that was spent
    int levelId;
    int before = 0;  // the part of this win that was already reported
    // Only used for power-up combinations: the number of the last one that was counted. Both pieces of a
    // combination report it, but it must count only once.
    int source = -1;
};

using QuestTrackers = std::vector<QuestTracker>;

class IRequirementTracker {
public:
    virtual bool update(const QuestTracker&) = 0;  // returns whether the report counted
    virtual bool isComplete() const = 0;
    virtual void resetRequirementProgress() = 0;

protected:
    ~IRequirementTracker() = default;
};

class ISaveable {
public:
    virtual void loadFromSave(const rt::Value& record) = 0;
    virtual rt::Value saveData() const = 0;

protected:
    ~ISaveable() = default;
};

namespace QuestDifficulty {
constexpr std::string_view DIFF_EASY = "Easy", DIFF_MED = "Medium", DIFF_HARD = "Hard";
}

}  // namespace game
