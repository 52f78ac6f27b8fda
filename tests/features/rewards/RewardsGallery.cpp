#include "features/promotions/IronSourceManager.h"
#include "features/rewards/RewardPopup.h"
#include "features/rewards/Rewards.h"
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

}  // namespace
