#pragma once
#include "features/quests/QuestVO.h"
#include "features/quests/RequirementType.h"

namespace game {

// The counter of one quest: which reports count, how much each of them adds, and when the quest is complete.
class Requirement final : public IRequirementTracker, public ISaveable {
public:
    enum class Kind {
        CollectRequirement,               // what the player collects in won levels; a boost adds to it
        CollectRequirement1TWMultiplier,  // as above; a win after fewer tries counts more
        EOCCollectRequirement,            // as above, but only in the level that was started for the quest
        FirstNewLevelsRequirement,        // points for new levels; never complete
        CompleteWorldRequirement,
        SpecialCounterRequirement,  // steps of the heist, the story, the town, the album and the boxes
        CurrencyRequirement,
        AlbumUpdateRequirement,
        ItemUsageRequirement,
    };

    Requirement(Kind, const QuestVO&);

    Kind kind() const { return _kind; }
    bool collects() const { return _kind <= Kind::EOCCollectRequirement; }
    bool checkDataType(std::string_view questType) const { return _questType == questType; }
    const std::string& objectType() const { return _objectType; }
    int targetAmount() const { return _targetAmount; }
    int minLevel() const { return _def.min_level; }  // the first level of a world quest
    int maxLevel() const { return _maxLevel; }

    int count() const;
    void setCount(double);  // no effect on a world quest, which counts its won levels
    const std::vector<int>& completedSet() const { return _completedSet; }

    bool update(const QuestTracker&) override;
    bool failLevel();  // returns whether the loss has changed anything
    bool isComplete() const override;
    void forceComplete();
    void resetRequirementProgress() override;

    bool isLevelValid(int levelId) const;  // whether a level counts when played from the map that is open
    bool trackerCounts(const QuestTracker&) const;
    bool starsTrackerCounts() const { return checkDataType(RequirementType::QST_TYPE_STAR_COLLECTION); }

    std::string progressString() const;  // "3/10"
    double progressPercent() const;      // 0 to 1

    void loadFromSave(const rt::Value& record) override;
    rt::Value saveData() const override;

    bool isBoostActive = false;
    int levelId = 0;  // the level that was started for an end-of-content quest; not saved

private:
    bool accepts(const QuestTracker&) const;
    double amountOf(const QuestTracker&) const;
    double withBoostBonus(double amount) const;
    int firstTryMultiplier(int level) const;
    bool isNewLevel(int level) const;

    // Defined in QuestEvents.cpp, like isLevelValid.
    static double pointsForANewLevel();
    static std::optional<int> triesInItsEvent(int level);

    Kind _kind;
    QuestVO _def;
    std::string _questType, _objectType;
    int _targetAmount;
    int _maxLevel = 0;
    int _count = 0;
    bool _forced = false;
    std::vector<int> _completedSet;  // level ids
};

namespace RequirementFactory {
std::optional<Requirement> createRequirement(const QuestVO&);  // no value if its type or world is unknown
}

}  // namespace game
