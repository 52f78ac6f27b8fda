#include "features/rewards/ExtraRewardManager.h"

#include "data/MathUtil.h"
#include "features/rewards/Rewards.h"
#include "runtime/Runtime.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/RewardNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr std::string_view SOURCE = "EXTRA REWARD";

// Draws only prizes that the player can get. Otherwise, a player with full hearts might pay for another one.
std::optional<RewardDef> draw(const rt::Value& rows) {
    Rewards prizes;
    std::vector<double> weights;
    for (const auto& [id, row] : rows.members()) {
        const RewardDef prize = rewardNamed(row["reward_type"].text(), row["quantity"].toDouble());
        if (!Singleton::rewardGeneralSystem().canBeWon(prize)) continue;
        prizes.push_back(prize);
        weights.push_back(row["weight"].toDouble());
    }
    const auto drawn = rt::MathUtil::rouletteSelectFromArray(rt::runtime().random(), weights);
    return drawn ? std::optional(prizes[*drawn]) : std::nullopt;
}

}  // namespace

ExtraRewardManager& Singleton::extraRewardManager() {
    return service<ExtraRewardManager>();
}

void ExtraRewardManager::injectDependencies(ServicesManager&) {
    on(bus(), NotificationType::CALCULATE_PURCHASABLE_EXTRA_REWARD, [](const ExtraRewardOffer& offer) {
        answer(offer, BootstrapConfig::getFeaturesConfig()->extraRewardsCost);
    });
    on(bus(), NotificationType::CALCULATE_ADVERTISEMENT_EXTRA_REWARD,
       [](const ExtraRewardOffer& offer) { answer(offer, 0); });
}

void ExtraRewardManager::answer(const ExtraRewardOffer& offer, int price) {
    if (const auto prize = draw(offer.loot["loot"])) {
        User& user = Singleton::user();
        if (price > 0 && !user.spendCurrency(price, "coins")) {
            return bus().send(NotificationType::STORE_POPUP_OPEN,
                              {.minValue = price - user.getCurrencyBalance("coins")});
        }
        RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
        rewards.showPopup(rewards.claimRewards({*prize}, SOURCE));
    }
    if (offer.callback) offer.callback();
}

}  // namespace game
