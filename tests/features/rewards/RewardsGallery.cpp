#include "features/events/EventDef.h"
#include "features/events/popups/RewardScreenEffect.h"
#include "features/events/popups/RewardsInfoLayout.h"
#include "features/rewards/PendingRewardPopup.h"
#include "features/rewards/RewardPopup.h"
#include "features/rewards/RewardRows.h"
#include "features/rewards/Rewards.h"
#include "features/rewards/RewardsPopup.h"
#include "services/config/BootstrapConfig.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

constexpr double HALF_AN_HOUR = 1'800'000;

auto showing(const char* name, double amount) {
    return [=](Player& game) {
        game.toHub();
        Singleton::rewardGeneralSystem().showPopup({rewardNamed(name, amount)});
    };
}

Rewards aLargePrize() {
    return {rewardNamed("coins", 100), rewardNamed("uranium", 25), rewardNamed("single_block_breaker", 2),
            rewardNamed("rainbow", 1), rewardNamed("unlimited_lives", HALF_AN_HOUR)};
}

const Exhibit COINS{"reward_coins", showing("coins", 250)};
const Exhibit BOOSTER{"reward_booster", showing("row_breaker", 2)};
const Exhibit HEARTS{"reward_unlimited_hearts", showing("unlimited_lives", HALF_AN_HOUR)};
const Exhibit UNLIMITED{"reward_unlimited_booster", showing("unlimited_rainbow", HALF_AN_HOUR)};

const Exhibit EXTRA{"reward_with_an_extra",
                    [](Player& game) {
                        game.toHub();
                        game.open<RewardPopup>(rewardNamed("uranium", 15),
                                               RewardPopup::Options{.extraLootId = "quest_extra"});
                    },
                    {.documents = {{"FeaturesConfig", R"({"purchasableExtraRewards": true})"}}}};

const Exhibit ALL{"rewards_at_once", [](Player& game) {
                      game.toHub();
                      Singleton::rewardGeneralSystem().showPopup(aLargePrize(), {.inOnePopup = true});
                  }};

const Exhibit GRID{"rewards_in_a_grid", [](Player& game) {
                       game.toHub();
                       game.open<RewardsPopup>(aLargePrize());
                   }};

Rewards aSticker() {
    return {{.type = "collection_sticker",
             .name = "cherries",
             .asset = "reward_token",
             .amount = 1,
             .rarity = "rare",
             .parent = "mystery_pack"}};
}

const Exhibit PACK{"sticker_pack", [](Player& game) {
                       game.toHub();
                       game.open<RewardsPopup>(aSticker());
                   }};

const Exhibit PENDING{"pending_rewards", [](Player& game) {
                          game.toHub();
                          game.open<PendingRewardPopup>(Rewards{rewardNamed("coins", 10),
                                                                rewardNamed("coins", 20),
                                                                rewardNamed("uranium", 15)});
                      }};

void waitUntilItIsOver(Player& game) {
    game.wait(7);
}

auto chestOf(const char* goal) {
    return [=](Player& game) {
        game.toHub();
        EventDef event;
        const Rewards rewards{rewardNamed("coins", 40), rewardNamed("uranium", 10),
                              rewardNamed("butterfly", 1)};
        event.minimap.emplace().goals = {{.id = "first", .rewards = rewards},
                                         {.id = "last", .rewards = rewards}};
        RewardScreenEffect::startReward(event, goal);
    };
}

const Exhibit SHUT{"chest_wooden", chestOf("first"), {.settleSeconds = 0.6, .leave = waitUntilItIsOver}};
const Exhibit OPEN{"chest_gold_open", chestOf("last"), {.settleSeconds = 1.75, .leave = waitUntilItIsOver}};
const Exhibit RISEN{"chest_rewards", chestOf("first"), {.settleSeconds = 3, .leave = waitUntilItIsOver}};
const Exhibit COMPLETE{"event_complete", chestOf("COMPLETE"), {.leave = waitUntilItIsOver}};

const Exhibit EVERY_KIND{
    "every_reward", [](Player& game) {
        game.toHub();
        auto& sheet = game.stage().add<rt::Group>(rt::Arrangement{.kind = rt::Arrangement::Flow, .gap = 2});
        sheet.setWidth(640);
        const rt::Value all = BootstrapConfig::getConfig(ConfigsNames::REWARDS_CONFIG);
        for (const auto& [name, entry] : all.members()) {
            const RewardDef reward = rewardNamed(name, name.starts_with("unlimited") ? HALF_AN_HOUR : 3);
            sheet.add<RewardElement>(reward, RewardElement::TILE_LAYOUT).scaleToWidth(88);
        }
        sheet.add<RewardsInfoLayout>(
            EventGoalDef{.rewards = {rewardNamed("coins", 5), rewardNamed("unlimited_lives", HALF_AN_HOUR)}});
        sheet.add<RewardStoreElement>(rewardNamed("component-rare", 1), RewardStoreElement::Chances::High);
    }};

}  // namespace
