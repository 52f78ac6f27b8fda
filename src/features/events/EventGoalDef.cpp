#include "features/events/EventGoalDef.h"

#include "services/Singleton.h"
#include "services/player/UnlimitedBoosterConfigVO.h"
#include "services/player/User.h"

namespace game {

namespace {

constexpr std::string_view POOL_ITEM = "pool_item";

std::optional<RewardDef> readReward(const rt::Value& entry) {
    RewardDef reward;
    if (entry["type"].text() == "component") {
        reward = parseGSReward(entry);
    } else {
        reward = rewardNamed(entry["name"].text(), entry["amount"].toDouble());
        if (reward.name.empty()) return {};
    }
    reward.replacement = entry["replacement"].toString();
    return reward;
}

// Adds the reward. If there is one with the same name already, only replaces its amount.
void merge(std::vector<RewardDef>& rewards, const std::optional<RewardDef>& reward) {
    if (!reward) return;
    const auto earlier = std::ranges::find(rewards, reward->name, &RewardDef::name);
    if (earlier == rewards.end())
        rewards.push_back(*reward);
    else
        earlier->amount = reward->amount;
}

}  // namespace

EventGoalDef EventGoalDef::from(const rt::Value& entry, std::vector<rt::Value>* lootPool) {
    EventGoalDef goal;
    const auto read = [&entry](std::string_view key, auto& field) {
        if (!entry[key].toString().empty()) rt::fromValue(entry[key], field);
    };
    read("id", goal.id);
    read("amount", goal.amount);
    read("level", goal.level);
    read("currencyAmount", goal.currencyAmount);
    read("startTime", goal.startTime);
    read("endTime", goal.endTime);

    int poolItems = 0;
    for (const rt::Value& reward : entry["rewards"].elements()) {
        if (reward["type"].text() == POOL_ITEM)
            ++poolItems;
        else
            merge(goal.rewards, readReward(reward));
    }
    for (; poolItems > 0 && lootPool && !lootPool->empty(); --poolItems) {
        merge(goal.rewards, readReward(lootPool->front()));
        if (lootPool->size() > 1) lootPool->erase(lootPool->begin());
    }
    return goal;
}

void fromValue(const rt::Value& entry, EventGoalDef& goal) {
    goal = EventGoalDef::from(entry);
}

rt::Value toValue(const EventGoalDef& goal) {
    rt::Value rewards = rt::Value::array();
    for (const RewardDef& reward : goal.rewards)
        rewards.add(
            rt::Value::object({{"type", reward.type}, {"name", reward.name}, {"amount", reward.amount}}));
    return rt::Value::object({{"id", goal.id},
                              {"amount", goal.amount},
                              {"level", goal.level},
                              {"currencyAmount", goal.currencyAmount},
                              {"startTime", goal.startTime},
                              {"endTime", goal.endTime},
                              {"rewards", rewards}});
}

RewardDef withoutLockedUnlimitedBooster(RewardDef reward) {
    if (reward.type != "unlimited_booster") return reward;
    const auto config = UnlimitedBoosterConfigVO::get();
    const auto& rule = config->unlimited_boosters;
    if (rule.active && Singleton::user().unlockedLevelId() >= rule.level_gate) return reward;
    for (const auto& [key, booster] : rule.type) {
        if (booster.name == reward.name)
            return rewardNamed(booster.replaceReward.reward_type, booster.replaceReward.quantity);
    }
    return reward;
}

void replaceLockedUnlimitedBoosters(std::vector<EventGoalDef>& goals) {
    for (EventGoalDef& goal : goals)
        for (RewardDef& reward : goal.rewards) reward = withoutLockedUnlimitedBooster(reward);
}

}  // namespace game
