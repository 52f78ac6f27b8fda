#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

#include <vector>

namespace game {

// The members of the rating record in the player's state.
namespace RatingRecord {
constexpr std::string_view SESSION_COUNT = "SessionCount", LAST_TIME_COUNT = "LastTimeCount",
                           RATED_VERSION = "RatedVersion";

rt::Value get(std::string_view member);
void set(std::string_view member, rt::Value);
}  // namespace RatingRecord

// Conditions read their parameters at every check, except TriggerCondition, which reads them once.
class IRatingCondition : public rt::Object {
public:
    virtual void init() {}
    virtual bool validateCondition() = 0;
    virtual std::vector<std::string> describe() = 0;  // lines of text for developers

protected:
    std::string verdict(std::string_view question);
};

// True once the configured moment has come in this run.
class TriggerCondition : public IRatingCondition {
public:
    static constexpr std::string_view TRIGGER_POST_GAME = "post_game";
    static constexpr std::string_view TRIGGER_POST_SPIN_WHEEL_REWARD = "post_spin_wheel_reward";
    static constexpr std::string_view TRIGGER_POST_QUEST_REWARD = "post_quest_reward";
    static constexpr std::string_view TRIGGER_POST_MYSTERY_BOX_REWARD = "post_mystery_box_reward";

    void init() override;
    bool validateCondition() override { return _fired; }
    std::vector<std::string> describe() override;
    void forceTrigger() { _fired = true; }
    void resetTrigger() { _fired = false; }

private:
    bool _fired = false;
};

// One condition for each key of "conditions" in RatingConfig, and a last one: the player has not rated this
// version yet.
class RatingConditionManager {
public:
    static constexpr std::string_view ENABLED = "enabled", LEVEL_RANGES = "levelRanges", TRIGGER = "trigger";
    static constexpr std::string_view SESSION = "session", SHOW_WITH_CRM_SALE = "showWithCRMSale";

    RatingConditionManager();

    bool canShowPopup() const;  // stops at the first condition that fails
    bool isFeatureEnabled() const { return _featureCondition && _featureCondition->validateCondition(); }

    static rt::Value config();
    const std::vector<rt::Ref<IRatingCondition>>& conditionArray() const { return _conditions; }
    TriggerCondition* triggerCondition() const { return _triggerCondition; }  // null if it is not configured

private:
    template <class Condition> Condition* add();

    std::vector<rt::Ref<IRatingCondition>> _conditions;
    IRatingCondition* _featureCondition = nullptr;
    TriggerCondition* _triggerCondition = nullptr;
};

}  // namespace game
