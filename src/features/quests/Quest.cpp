#include "features/quests/Quest.h"

#include "features/quests/GenericQuestManager.h"
#include "features/rewards/Rewards.h"
#include "runtime/clock/TimeSource.h"
#include "services/ScreenID.h"
#include "services/bus/EventNotifications.h"
#include "services/player/User.h"

namespace game {

using rt::Value;

Quest::Quest(QuestVO definition)
    : _definition(std::move(definition)), _requirement(RequirementFactory::createRequirement(_definition)) {}

void Quest::build() {
    Object::build();
    on(bus(), NotificationType::MAP_READY, [this] {
        if (hasBoostEnded()) setBoostFlag(false);
    });
}

void Quest::restart(QuestVO definition) {
    _definition = std::move(definition);
    _requirement = RequirementFactory::createRequirement(_definition);
    watchBoost();
}

void Quest::forceComplete() {
    if (_requirement) _requirement->forceComplete();
}

void Quest::resetRequirementProgress() {
    if (_requirement) _requirement->resetRequirementProgress();
}

void Quest::rollForReward() {
    if (!_rewards.empty()) return;
    const LootTable table = Singleton::questManager().lootConfigDefinition()->get(lootTableId());
    for (const std::string& row : table.keys) {
        const auto valid = Singleton::rewardGeneralSystem().validateRewardFromRewardDef(table.loot.get(row),
                                                                                        Rewarder::SRC_QUEST);
        if (valid) _rewards.push_back(*valid);
    }
    Singleton::user().updateQuests();
}

// ---- the boost ----

void Quest::setBoostEndTime(rt::Milliseconds end) {
    if (end == std::exchange(_boostEndTime, end)) return;
    watchBoost();
    publishBoosts();
}

void Quest::watchBoost() {
    _timer.cancel();
    if (hasBoostEnded()) return;
    setBoostFlag(true);
    _timer = everyMs(1000, [this] { onBoostTick(); });
}

void Quest::onBoostTick() {
    if (!hasBoostEnded()) return;
    _timer.cancel();
    if (ScreenID::active() != ScreenID::MAIN_MAP_SCREEN) return;
    bus().send(NotificationType::EVENT_SPECIAL_FLOW);
    setBoostFlag(false);
}

void Quest::setBoostFlag(bool active) {
    if (_requirement) _requirement->isBoostActive = active;
}

bool Quest::hasBoostEnded() const {
    return _boostEndTime < rt::now();
}

// ---- the save ----

void Quest::loadFromSave(const Value& record) {
    _definition.id = record["id"].toString(_definition.id);
    if (_requirement) _requirement->loadFromSave(record["requirement"]);
    if (record["rewards"].isArray()) _rewards = rt::readRecord<Rewards>(record["rewards"]);
    if (record["complete"].toBool()) forceComplete();  // even if its definition has a higher target now
    if (record["claimed"].toBool()) claimed = true;
    if (record["boostEndTime"].toBool()) _boostEndTime = record["boostEndTime"].toInt64();
    if (!hasBoostEnded()) setBoostFlag(true);
}

Value Quest::saveData() const {
    if (!_requirement) return Value::object();
    Value record = Value::object({{"id", id()},
                                  {"requirement", _requirement->saveData()},
                                  {"claimed", claimed},
                                  {"boostEndTime", _boostEndTime}});
    if (isComplete()) record.set("complete", true);
    if (!_rewards.empty()) record.set("rewards", rt::writeRecord(_rewards));
    return record;
}

}  // namespace game
