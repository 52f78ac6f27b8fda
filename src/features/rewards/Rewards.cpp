#include "features/rewards/Rewards.h"

#include "features/rewards/RewardPopup.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"

namespace game {

RewardDef rewardNamed(std::string_view name, double amount) {
    const rt::Value entry = BootstrapConfig::getConfig(ConfigsNames::REWARDS_CONFIG)[name];
    if (!entry.isObject()) return {};
    return {entry["type"].toString(), entry["name"].toString(), entry["asset"].toString(), amount};
}

RewardDef parseGSReward(const rt::Value& written) {
    const double amount = written["amount"].toDouble();
    if (written["type"].text() == "component") {
        return {"component", written["name"].toString(), written["asset"].toString(), amount};
    }
    return rewardNamed(written[written.has("name") ? "name" : "type"].text(), amount);
}

std::vector<RewardDef>
RewardGeneralSystem::validateRewardFromRewards(const std::vector<RewardDef>& rewards) const {
    std::vector<RewardDef> valid;
    for (const RewardDef& reward : rewards) {
        const auto same = std::ranges::find(valid, reward.name, &RewardDef::name);
        if (same != valid.end())
            same->amount += reward.amount;
        else if (!reward.name.empty())
            valid.push_back(reward);
    }
    return valid;
}

void RewardGeneralSystem::claimRewards(const std::vector<RewardDef>& rewards, std::string_view /*source*/) {
    for (const RewardDef& reward : rewards) {
        const int amount = rt::Value(reward.amount).toInt();
        if (reward.type == User::BOOSTER || reward.type == User::PREGAME_BOOSTER)
            Singleton::user().adjustBooster(reward.type, reward.name, amount);
        else if (reward.type == "life")
            Singleton::lifeManager().setNumLife(Singleton::lifeManager().numLife() + amount);
        else if (reward.type == "unlimited_lives")
            Singleton::lifeManager().addInfiniteTime(rt::Value(reward.amount).toInt64());
        else if (reward.type == "currency" || reward.type == "stars" || reward.type == "pearls")
            Singleton::user().addCurrency(amount, reward.name, User::Source::Earned);
    }
}

void RewardGeneralSystem::showPopup(const std::vector<RewardDef>& rewards) {
    for (const RewardDef& reward : rewards) rt::make<RewardPopup>(reward)->pushToQueue();
}

}  // namespace game
