#include "features/rating/RatingConditionManager.h"

#include "data/StringUtil.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/QuestNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

namespace game {
namespace {

using rt::Value;
using Keys = RatingConditionManager;

constexpr double ONE_DAY = 86'400'000;

const SavedMembers RATING{"features.Rating",
                          {{"RatedVersion", Take::Further},
                           {"SessionCount", Take::Further},
                           {"LastTimeCount", Take::Further, When::Done}}};

Value rule(std::string_view key) {
    return RatingConditionManager::config()["conditions"][key];
}

class FeatureEnabledCondition : public IRatingCondition {
    bool validateCondition() override { return rule(Keys::ENABLED).toBool(); }
    std::vector<std::string> describe() override { return {verdict("Feature enabled: ")}; }
};

class LevelRangeCondition : public IRatingCondition {
    bool validateCondition() override {
        const Value ranges = rule(Keys::LEVEL_RANGES);
        const int level = Singleton::user().unlockedLevelId();
        return std::ranges::any_of(ranges.elements(), [level](const Value& range) {
            const std::string written = range.toString();
            const auto ends = rt::StringUtil::split(written, '-');
            return !ends.empty() && Value(ends.front()).toInt() <= level &&
                   level <= Value(ends.back()).toInt();
        });
    }
    std::vector<std::string> describe() override { return {verdict("In level range: ")}; }
};

class CheckSessionCondition : public IRatingCondition {
    bool validateCondition() override {
        using namespace RatingRecord;
        const Value session = rule(Keys::SESSION);
        const rt::Milliseconds now = rt::now();
        if (!get(LAST_TIME_COUNT).toBool()) set(LAST_TIME_COUNT, now);
        const bool tooSoon = session.has("minDays") && double(now) - get(LAST_TIME_COUNT).toDouble() <
                                                           ONE_DAY * session["minDays"].toDouble();
        return session.isObject() && !tooSoon && get(SESSION_COUNT).toInt() >= session["minSessions"].toInt();
    }
    std::vector<std::string> describe() override {
        using namespace RatingRecord;
        const Value session = rule(Keys::SESSION);
        const double now = double(rt::now()), last = get(LAST_TIME_COUNT).toDouble();
        const double daysLeft = session["minDays"].toDouble() + ((last == 0 ? now : last) - now) / ONE_DAY;
        return {"SessionCount: " + std::to_string(get(SESSION_COUNT).toInt()) + "/" +
                    session["minSessions"].toString(),
                "Days Left: " + rt::numberToText(daysLeft), verdict("Session conditions: ")};
    }
};

class CRMSaleActiveCondition : public IRatingCondition {
    bool validateCondition() override {
        return rule(Keys::SHOW_WITH_CRM_SALE).toBool() || !Singleton::crmManager().isThereAnActiveSale();
    }
    std::vector<std::string> describe() override { return {verdict("Can show with crm: ")}; }
};

class CurrentVersionRatedCondition : public IRatingCondition {
    bool validateCondition() override {
        return RatingRecord::get(RatingRecord::RATED_VERSION) != Singleton::gameConfig().VERSION;
    }
    std::vector<std::string> describe() override { return {verdict("Is current version rated: ")}; }
};

}  // namespace

Value RatingRecord::get(std::string_view member) {
    return Singleton::user().getFeatureData(UserData::F_RATING, member);
}

void RatingRecord::set(std::string_view member, Value value) {
    Singleton::user().setFeatureData(UserData::F_RATING, member, std::move(value));
}

std::string IRatingCondition::verdict(std::string_view question) {
    return std::string(question) + (validateCondition() ? "true" : "false");
}

std::vector<std::string> TriggerCondition::describe() {
    return {"Trigger: " + rule(Keys::TRIGGER).toString(), verdict("Has Triggered: ")};
}

void TriggerCondition::init() {
    const Value trigger = rule(Keys::TRIGGER);
    const auto await = [&](std::string_view moment, const auto& notification) {
        if (trigger.text() != moment) return;
        once(bus(), notification, [this] {
            _fired = true;
            Singleton::popupFlowManager().afterMapReady();
        });
    };
    await(TRIGGER_POST_GAME, NotificationType::COMPLETE_GAME);
    await(TRIGGER_POST_SPIN_WHEEL_REWARD, NotificationType::DAILY_WHEEL_CLAIMED);
    await(TRIGGER_POST_QUEST_REWARD, NotificationType::QUEST_CLAIMED_TRIGGER);
    await(TRIGGER_POST_MYSTERY_BOX_REWARD, NotificationType::COMPONENT_RECEIVED);
}

template <class Condition> Condition* RatingConditionManager::add() {
    const auto condition = rt::make<Condition>();
    _conditions.push_back(condition);
    return condition.get();
}

RatingConditionManager::RatingConditionManager() {
    const Value conditions = config()["conditions"];
    for (const auto& [key, parameters] : conditions.members()) {
        if (key == ENABLED) _featureCondition = add<FeatureEnabledCondition>();
        if (key == LEVEL_RANGES) add<LevelRangeCondition>();
        if (key == TRIGGER) _triggerCondition = add<TriggerCondition>();
        if (key == SESSION) add<CheckSessionCondition>();
        if (key == SHOW_WITH_CRM_SALE) add<CRMSaleActiveCondition>();
    }
    add<CurrentVersionRatedCondition>();
    for (const auto& condition : _conditions) condition->init();
}

bool RatingConditionManager::canShowPopup() const {
    return _featureCondition && std::ranges::all_of(_conditions, [](const auto& condition) {
               return condition->validateCondition();
           });
}

Value RatingConditionManager::config() {
    return BootstrapConfig::getConfig(ConfigsNames::RATING_CONFIG);
}

}  // namespace game
