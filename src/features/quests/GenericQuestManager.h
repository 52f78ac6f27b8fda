// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

class GameObject;

// There are no quests.
class GenericQuestManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "GenericQuestManager";
    void onExplode(const GameObject&) {}
    void updateSpecialQuests(std::string_view /*kind*/, std::string_view /*what*/) {}
    void recordPrevEarnedStarsandScore() {}
    void onCompleteGame(int /*levelId*/) {}
    rt::Value questLog() const { return {}; }  // as it is saved
    bool hasQuest(std::string_view name) const { return boostEndTimes.has(name); }
    void setBoostEndTime(std::string_view quest, std::int64_t milliseconds) {
        boostEndTimes.set(quest, milliseconds);
    }
    void extendExpiration() { ++extensions; }
    bool questsActive() const { return questsExpirationTime.has_value(); }  // and collections are on
    bool hasUnclaimedQuest() const { return completeAndUnclaimed; }
    void resetAllQuests() { completeAndUnclaimed = false; }
    std::string getIconTexture(const rt::Value& quest) const { return quest["icon"].toString(); }
    bool isBoostActive(const rt::Value& quest) const { return quest["boostActive"].toBool(); }
    struct AtStake {
        int count = 0;
        std::string icon;
        bool isStars = false;
    };
    std::vector<AtStake> progressAtStake(int /*levelId*/) const {
        return {};
    }                                                 // what this level has counted so far
    rt::Value getUpdates() const { return updates; }  // [{questType, objectType, count}] of this level

    // For a test.
    rt::Value updates;
    rt::Value boostEndTimes;  // of the quests that there are
    int extensions = 0;
    std::optional<std::int64_t> questsExpirationTime;  // none without a quest log
    bool completeAndUnclaimed = false;
};

}  // namespace game
