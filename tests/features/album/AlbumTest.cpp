#include "data/formats/Json.h"
#include "features/album/StickerAlbumFTUEChecker.h"
#include "features/album/StickerFilteringController.h"
#include "features/album/StickerManager.h"
#include "features/album/packs/StickerPackSale.h"
#include "features/rewards/LootTable.h"
#include "features/rewards/Rewards.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "support/Collections.h"
#include "support/Kills.h"
#include "support/Services.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty;

namespace {

StickerManager& album() {
    return Singleton::stickerManager();
}

StickerDef& sticker(const std::string& name) {
    return *album().getStickerDef("sticker_" + name);
}

int coins() {
    return Singleton::user().getCurrencyBalance("coins");
}

void placeTheFirst(int count) {
    for (StickerDef* each : album().getStickersDefs())
        if (!each->isHolo() && count-- > 0) test::stickIn({each->id()});
}

const StickerPackStoreItemVO PACK{
    .sticker_pack_id = "stickerPackExtra", .quantity_rolled = 3, .price = 90, .currency_type = "coins"};

struct Album : testing::Test {
    test::Services game;
};

TEST_F(Album, copies_stop_at_the_cap_and_only_the_first_is_news) {
    const test::Recorder ear(NotificationType::STICKER_UNLOCKED, NotificationType::STICKER_PLACED);
    const double firstTime = double(rt::now());
    sticker("bee").awardSticker();
    game.wait(1);
    sticker("bee").awardSticker(5);
    sticker("bee").place();
    sticker("bee").place();
    sticker("bee").setFavourite(true);
    sticker("bee").setFavourite(false);
    EXPECT_THAT(ear.heard, ElementsAre("stickerUnlocked", "stickerPlaced"));
    EXPECT_EQ(
        Singleton::user().getFeatureData("Stickers", "stickers"),
        Value::object(
            {{"sticker_bee",
              Value::object({{"unlockedAt", firstTime}, {"isPlaced", true}, {"duplicatedAmount", 3}})}}));
    EXPECT_FALSE(album().canClaimSticker("sticker_bee") || album().canClaimSticker("gone"));
    EXPECT_TRUE(album().canClaimSticker("sticker_bee-H"));
}

TEST_F(Album, a_holo_that_comes_first_is_full_and_leaves_its_twin_one_copy) {
    sticker("tug-H").awardSticker();
    EXPECT_EQ(sticker("tug-H").duplicatedAmount(), 3);
    EXPECT_TRUE(album().canClaimSticker("sticker_tug"));
    EXPECT_FALSE(album().canClaimSticker("sticker_tug-H"));
    sticker("tug").awardSticker();
    EXPECT_TRUE(sticker("tug").isOwned() && sticker("tug").capReached() && album().hasAnyHoloStickers());
}

TEST_F(Album, keeps_copies_while_the_server_asks_for_fewer) {
    constexpr const char* DOCUMENT = "StickersCollectionExtraConfig";
    sticker("bee").awardSticker(3);
    const Value usual = Singleton::bootstrapConfig().stored(DOCUMENT);
    for (const int needed : {1, 3}) {
        Singleton::bootstrapConfig().store(
            DOCUMENT, Value(usual).set({"holoConversions", "common_holo", "duplicatesNeeded"}, needed));
        test::bus().send(NotificationType::STATE_RECOVER_COMPLETED);
        EXPECT_EQ(sticker("bee").duplicatedAmount(), needed);
        sticker("bee").setFavourite(needed == 1);
    }
}

TEST_F(Album, outlasts_a_restart_and_takes_what_the_backend_restores) {
    test::stickIn({"sticker_bee"});
    album().localFTUEChecker().setHasShownFTUEPart2(true);
    game.restart();
    EXPECT_TRUE(sticker("bee").isPlaced() && album().stickerAlbumPart2FTUEShow());

    Singleton::user().setFeatureData(
        "Stickers", "stickers",
        parseJson(R"({"sticker_kite": {"unlockedAt": 5}, "gone": {"unlockedAt": 6}})"));
    test::bus().send(NotificationType::STATE_RECOVER_COMPLETED);
    EXPECT_THAT(album().getStickersUnlocked(), ElementsAre(&sticker("kite")));
}

TEST_F(Album, packs_keep_their_odds_and_share_out_those_of_an_empty_pool) {
    const auto shares = [](int draws) {
        std::map<std::string, double> seen;
        for (int draw = 0; draw < draws; ++draw)
            seen[album().rollStickersRewards("extra_pack")[0].rarity] += 100.0 / draws;
        return seen;
    };
    album().stickerAssetsDownloaded();
    auto seen = shares(1500);
    for (const auto& [pool, percent] :
         {std::pair{"common", 50}, {"uncommon", 28}, {"rare", 14}, {"superRare", 3}, {"holo", 5}})
        EXPECT_NEAR(seen[pool], percent, std::sqrt(percent)) << pool;

    for (StickerDef* each : album().getStickersDefs())
        if (!each->isHolo() && each->stickerRarity() == "common") each->awardSticker(3);
    seen = shares(500);
    EXPECT_EQ(seen["common"], 0);
    EXPECT_NEAR(seen["uncommon"], 56, 7);
}

TEST_F(Album, a_pack_holds_only_what_can_be_claimed_and_each_holo_once) {
    for (StickerDef* each : album().getStickersDefs())
        if (each->id() != "sticker_cake-H") each->awardSticker(3);
    const Rewards rolled = album().rollStickersRewards("mystery_pack", 4);
    ASSERT_EQ(rolled.size(), 1u);
    EXPECT_EQ(rolled[0].name + rolled[0].rarity + rolled[0].parent, "sticker_cake-Hholomystery_pack");
    EXPECT_THAT(album().rollStickersRewards("no such pack"), IsEmpty());

    EXPECT_TRUE(album().checkStickerRewards("stickerPackExtra"));
    sticker("cake-H").awardSticker();
    EXPECT_FALSE(album().checkStickerRewards("stickerPackExtra"));
    buyStickerPack(PACK);
    EXPECT_EQ(coins(), 90) << "an empty pack is not sold";
}

TEST_F(Album, a_large_pack_runs_out_of_a_sticker_and_passes_over_one_that_is_off) {
    Singleton::bootstrapConfig().store("StickersCollectionConfig", parseJson(R"({"stickers": {
        "sticker_bee": {"stickerRarity": "common", "enabled": true}, "sticker_tug": {"stickerRarity": "common"}}})"));
    Singleton::bootstrapConfig().store("StickersCollectionExtraConfig", parseJson(R"({
        "holoConversions": {"common_holo": {"duplicatesNeeded": 3}}, "stickerPacksRarity": {"plain": {"common": 1}}})"));
    const Rewards rolled = album().rollStickersRewards("plain", 9);
    EXPECT_THAT(rolled, testing::AllOf(testing::SizeIs(3),
                                       testing::Each(testing::Field(&RewardDef::name, "sticker_bee"))));
}

// What a pack holds is up to chance, so this fills the album of thirty players.
TEST_F(Album, can_be_filled_with_packs_that_hold_all_they_say_and_every_page_pays) {
    const auto loot = LootConfigVO::get();
    album().stickerAssetsDownloaded();
    const RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    const auto promised = [&rewards] {
        return rewards.validateRewardFromRewardDef(rewardNamed("mystery_pack", 4))->name;
    };
    for (int player = 0; player < 30; ++player) {
        Singleton::user().setFeatureData("Stickers", "stickers", Value::object());
        Singleton::user().setFeatureData("Stickers", "pagesRewards", Value::object());
        test::bus().send(NotificationType::STATE_RECOVER_COMPLETED);
        const std::string mask = rewards.getCacheMask();
        EXPECT_EQ(promised(), "mystery_pack");
        for (int packs = 0; album().checkStickerRewards("stickerPackExtra"); ++packs) {
            const auto offer =
                whatCanBeFilled(rt::readRecord<StickerPackStoreItemVO>(loot->store[packs % 4]));
            const Rewards stickers = Singleton::rewardGeneralSystem().rollAndClaimStickerPackRewards(
                offer.sticker_pack_id, offer.quantity_rolled);
            ASSERT_EQ(std::ssize(stickers), offer.quantity_rolled);
            ASSERT_LT(packs, 100);
        }
        EXPECT_EQ(album().getStickersUnlocked().size(), album().getStickersDefs().size());
        EXPECT_EQ(promised(), "coins");
        EXPECT_NE(rewards.getCacheMask(), mask) << "lists of prizes would go on promising packs";
        for (const char* page : {"1", "2", "3", "4", "5", "6"})
            EXPECT_THAT(album().awardPageRewards(page), testing::SizeIs(1));
    }
}

TEST_F(Album, a_bought_pack_is_counted_once_and_one_that_is_too_dear_gives_nothing) {
    const test::Recorder ear(NotificationType::STICKER_PACK_BOUGHT);
    buyStickerPack(PACK);
    buyStickerPack(PACK);
    EXPECT_EQ(ear.heard.size(), 1u);
    EXPECT_EQ(Singleton::user().getStickerPackPurchases(PACK.sticker_pack_id), 1);
}

TEST_F(Album, a_chest_is_one_of_the_rarity_that_was_drawn) {
    Singleton::bootstrapConfig().store("ChestConfig",
                                       parseJson(R"({"dropRates": {"common": 0, "rare": 1}, "chests": {
        "common_1": [{"name": "coins", "amount": 1}], "rare_1": [{"name": "coins", "amount": 50}]}})"));
    placeTheFirst(48);
    album().claimMilestoneChests();
    EXPECT_EQ(coins(), 90 + 6 * 50);
}

TEST(PackKills, find_the_price_and_the_stickers_together) {
    test::Kills kills;
    {
        test::Services game;
        game.wait(2);
        kills.during(game, [] { buyStickerPack(PACK); });
    }
    for (const test::TempFolder& save : kills.saves) {
        test::Services game({.storageFolder = save.path()});
        const bool hasThem = !album().getStickersUnlocked().empty();
        EXPECT_EQ(coins(), hasThem ? 0 : 90);
        EXPECT_TRUE(hasThem || &save != &kills.saves.back());
    }
}

TEST_F(Album, a_full_page_pays_once_whoever_asks_meanwhile) {
    Singleton::bootstrapConfig().store("AlbumConfig", parseJson(R"({"pages": {
        "1": {"stickers": ["sticker_bee", "gone", "sticker_tug"], "pageRewardId": "page"}, "2": {"stickers": ["sticker_bee"]}}})"));
    sticker("bee").awardSticker();
    sticker("tug-H").awardSticker();
    EXPECT_THAT(album().awardPageRewards("1"), IsEmpty());
    sticker("tug").awardSticker();

    const auto meddler = rt::make<test::Probe>();
    meddler->on(test::bus(), NotificationType::CURRENCY_UPDATED, [] { album().awardPageRewards("1"); });
    for (const char* page : {"1", "1", "2", "9"}) album().awardPageRewards(page);
    EXPECT_EQ(coins(), 190);
}

TEST_F(Album, chests_are_paid_for_each_full_milestone_and_never_twice) {
    const struct {
        int placed, claimed, chests, left;
    } cases[] = {{5, 8, 0, 5},  {7, 0, 0, 7},  {8, 0, 1, 0}, {10, 16, 0, 2},
                 {17, 0, 2, 1}, {17, 8, 1, 1}, {17, 6, 1, 3}};
    for (const auto& each : cases) {
        SCOPED_TRACE(std::to_string(each.placed) + " placed, " + std::to_string(each.claimed) + " claimed");
        placeTheFirst(each.placed);
        Singleton::user().setFeatureData("Stickers", "milestonesClaimed", each.claimed);
        const int before = coins();
        EXPECT_EQ(std::ssize(album().claimMilestoneChests()), each.chests);
        EXPECT_THAT(album().claimMilestoneChests(), IsEmpty());
        EXPECT_EQ(coins() - before, 10 * each.chests);
        EXPECT_EQ(album().milestoneProgress(), each.left);
    }
}

TEST_F(Album, filters_must_all_pass_on_the_side_that_is_up) {
    test::stickIn({"sticker_bee", "sticker_tug", "sticker_bee-H"});
    sticker("kite").awardSticker();
    sticker("bee").setFavourite(true);
    StickerFilteringController filters(album());
    EXPECT_THAT(filters.getStickers(), IsEmpty());
    filters.onOwnedFilter();
    EXPECT_THAT(filters.stickers(), ElementsAre(&sticker("tug"), &sticker("bee")));
    filters.onFavoriteFilter();
    EXPECT_THAT(filters.stickers(), ElementsAre(&sticker("bee")));
    filters.onFavoriteFilter();
    filters.onHoloFilter();
    EXPECT_THAT(filters.stickers(), ElementsAre(&sticker("bee-H")));
    filters.turnOffAllFilters();
    EXPECT_TRUE(filters.isHoloPageOn());
    filters.onHoloFilter();
    filters.onNewFilter();
    EXPECT_THAT(filters.stickers(), ElementsAre(&sticker("kite")));
}

}  // namespace
