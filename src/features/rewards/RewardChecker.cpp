#include "features/rewards/RewardChecker.h"

#include "features/rewards/Reward.h"
#include "features/rewards/Rewarder.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/RewardNotifications.h"

#include <algorithm>

namespace game {
namespace {

using namespace Rewarder;

constexpr Text FIRST_IN_THE_MASK[] = {REWARD_AVATAR, REWARD_VESSA_COINS, REWARD_HEIST_BAG,
                                      REWARD_EVENT_CURRENCY};

std::vector<std::pair<Text, RewardRule>> rulesInOrder() {
    std::vector<std::pair<Text, RewardRule>> rules(RewardRules::all().begin(), RewardRules::all().end());
    std::ranges::stable_sort(
        rules, {}, [](const auto& rule) { return std::ranges::find(FIRST_IN_THE_MASK, rule.first); });
    return rules;
}

}  // namespace

void RewardChecker::init() {
    if (std::exchange(_inited, true)) return;
    on(bus(), NotificationType::CLOSE_REWARD_POPUP, [this] { refreshMask(); });
    on(bus(), NotificationType::NEW_COLLECTIBLE, [this] { ++_collectiblesEarnTemp; });
    refreshMask();
}

bool RewardChecker::isValidReward(RewardDef& reward, rt::Milliseconds time) const {
    if (reward.empty()) return false;
    const RewardRule* rule = RewardRules::find(reward.type);
    if (!rule) return true;
    if (!rule->art.empty() && !(_assets && _assets->hasTexture(rule->art))) return false;
    if (rule->room && rule->room(reward) <= 0) return false;
    return !rule->holds || rule->holds(reward, time);
}

std::string RewardChecker::cacheMask() const {
    if (!_inited) return {};
    static const auto RULES = rulesInOrder();
    std::string mask;
    for (const auto& [type, rule] : RULES) {
        if (rule.state) mask += rule.state();
        if (const auto won = _won.find(type); won != _won.end()) mask += std::to_string(won->second);
    }
    return mask + std::to_string(_collectiblesEarn);
}

void RewardChecker::refreshMask() {
    _collectiblesEarn = _collectiblesEarnTemp;
    for (const auto& [type, rule] : RewardRules::all())
        if (const auto count = rule.won ? rule.won() : std::nullopt) _won[type] = *count;
}

}  // namespace game
