// Covers RewardChecker and RewardReplacementManager.
#include "features/rewards/Rewards.h"

#include "board/boosters/BoosterType.h"
#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/collections/CollectibleManager.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/rewards/ExtraRewardManager.h"
#include "features/rewards/LootTable.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/store/PiggyBankManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/RewardNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "support/Avatars.h"
#include "support/Collections.h"
#include "support/Heist.h"
#include "support/Kills.h"
#include "support/Services.h"
#include "support/Story.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;
using test::bus;
using testing::ElementsAre;

namespace {

RewardGeneralSystem& rewards() {
    return Singleton::rewardGeneralSystem();
}

LifeManager& hearts() {
    return Singleton::lifeManager();
}

int held(std::string_view name) {
    return Singleton::user().getCurrencyBalance(name);
}

RewardDef grant(const RewardDef& reward, std::string_view source = "quest") {
    return rewards().claimRewards({reward}, source).front();
}

std::vector<std::string> told(const Rewards& list) {
    std::vector<std::string> words;
    for (const RewardDef& reward : list)
        words.push_back(reward.empty() ? "-" : reward.fixedAmount() + " " + reward.name);
    return words;
}

LootTable tableOf(std::string_view rows, bool giftall = false) {
    return LootTable::fromJSONObject(Value::object({{"giftall", giftall}, {"loot", parseJson(rows)}}));
}

struct Prizes : testing::Test {
    Prizes() { hearts().init(5, 20, 300); }
    static void store(std::string_view document, std::string_view json) {
        Singleton::bootstrapConfig().store(document, parseJson(json));
    }

    test::Services game;
};

}  // namespace

TEST_F(Prizes, every_kind_reaches_its_balance_and_leaves_an_audit_line) {
    test::setStorySettings(R"({"minLevel": 1})");
    hearts().setNumLife(4);
    const std::tuple<const char*, double, const char*, int, const char*> cases[] = {
        {"coins", 50, "coins", 140, "earned-coins(quest_reward, currency, 50, 90, 140, coins)"},
        {"uranium", 2.9, "uranium", 2, "earned-uranium(quest_reward, currency, 2.9, 0, 2, uranium)"},
        {"coal", -5, "coal", 0, "earned-coal(quest_reward, currency, -5, 0, 0, coal)"},
        {"stars", 3, "stars", 3, "earned-stars(quest_reward, stars, 3, 0, 3, stars)"},
        {"pearls", 6, "pearls", 6, "earned-pearls(quest_reward, pearls, 6, 0, 6, pearls)"},
        {"rainbow", 2, "rainbow", 2, "earnedItem(quest_reward, pregame_booster, 2, 0, 2, rainbow)"},
        {"row_breaker", 20, "row_breaker", 20, "earnedItem(quest_reward, booster, 20, 0, 20, row_breaker)"},
        {"life", 3, "life", 7, "earnedItem(quest_reward, life, 3, 4, 7, life)"},
        {"unlimited_lives", 600'000, "unlimited_lives", 600,
         "earnedItem(quest_reward, unlimited_lives, 600000, 0, 600, unlimited_lives)"}};
    std::string line;
    const rt::LogListener audit([&](rt::LogLevel, std::string_view logger, std::string_view message) {
        if (logger == "audit.earn") line = message;
    });
    for (const auto& [name, amount, balance, expected, audited] : cases) {
        grant(rewardNamed(name, amount));
        EXPECT_EQ(held(balance), expected) << name;
        EXPECT_EQ(line, audited);
    }
    grant({"sticker", "pier_sign", "", 1});
    EXPECT_THAT(line, testing::StartsWith("earned-pier_sign(quest_reward, sticker, 1, 0, "));
    grant(rewardNamed("coins", 1e30));
    EXPECT_EQ(held("coins"), 999'999);
}

TEST_F(Prizes, what_is_misspelt_is_logged_and_the_rest_is_paid) {
    const test::Recorder ear(rt::Message<>{"soundNotification"});
    const Rewards granted =
        rewards().claimRewards({{},
                                {"curency", "coins", "", 5},
                                {"currency", "cions", "", 5},
                                {"booster", "spon", "", 5},
                                parseGSReward(parseJson(R"({"name": "conis", "amount": 5})")),
                                {"tvt_points", "points", "", 5},
                                rewardNamed("coins", 7)},
                               "event");
    EXPECT_THAT(told(granted), ElementsAre("-", "-", "-", "-", "-", "-", "7 coins"));
    EXPECT_EQ(held("coins"), 97);
    EXPECT_EQ(ear.heard.size(), 1u);
    for (const char* complaint : {"no logic found for curency from event", "cions", "spon", "conis"})
        EXPECT_TRUE(game.complainedOf(complaint)) << complaint;
    EXPECT_FALSE(game.complainedOf("tvt_points"));
}

TEST_F(Prizes, a_claim_pays_once_also_if_a_listener_asks_again_or_the_game_restarts) {
    const Rewards prize{rewardNamed("coins", 10), rewardNamed("life", 1)};
    const auto probe = rt::make<test::Probe>();
    probe->once(bus(), NotificationType::CURRENCY_UPDATED,
                [&] { EXPECT_FALSE(rewards().claim("page.1", prize, "album")); });
    EXPECT_THAT(told(rewards().claim("page.1", prize, "album").value()), ElementsAre("10 coins"));
    EXPECT_TRUE(rewards().claim("pier", prize, "diorama"));

    game.restart();
    EXPECT_FALSE(rewards().claim("page.1", prize, "album"));
    EXPECT_EQ(held("coins"), 110);
    rewards().forgetClaims([](std::string_view key) { return key.starts_with("page"); });
    EXPECT_FALSE(rewards().isClaimed("page.1"));
    EXPECT_TRUE(rewards().isClaimed("pier"));
}

TEST(Claims, a_kill_at_any_moment_leaves_all_of_the_prize_with_its_mark_or_none_of_it) {
    const auto claimThePrize = [] {
        return rewards().claim(
            "chest", {rewardNamed("coins", 10), rewardNamed("rainbow", 1), rewardNamed("life", 1)}, "");
    };
    for (const bool inBackground : {false, true}) {
        test::Kills kills;
        {
            test::Services game;
            hearts().init(5, 20, 300);
            hearts().setNumLife(1);
            game.wait(10);
            if (inBackground) game.runtime().enterBackground();
            kills.during(game, claimThePrize);
        }
        for (const test::TempFolder& leftBehind : kills.saves) {
            test::Services game({.storageFolder = leftBehind.path()});
            hearts().init(5, 20, 300);
            EXPECT_TRUE(rewards().isClaimed("chest") || &leftBehind != &kills.saves.back());
            claimThePrize();
            EXPECT_THAT((std::array{held("coins"), held("rainbow"), held("life")}), ElementsAre(100, 1, 2))
                << inBackground;
        }
    }
}

TEST_F(Prizes, an_avatar_is_unlocked_once_and_then_gives_way_to_the_next_of_its_list) {
    store("RewardsReplacementConfig", R"({"faces": [{"reward_name": "avatar_otter", "amount": 1},
        {"reward_name": "component_sticker_robin", "amount": 1}, {"reward_name": "coins", "amount": 10}]})");
    const RewardDef otter{"avatar", "otter", "", 1, "faces"};
    EXPECT_EQ(grant(otter).name, "sticker_robin");  // avatars are off

    test::switchAvatarsOn({"otter"});
    HeistManager& heist = Singleton::heistManager();
    heist.setBountyData({otter});
    heist.winPopupShouldBeShown(true);
    EXPECT_EQ(grant(otter).type, "collection_sticker");
    heist.winPopupShouldBeShown(false);  // the heist was lost
    EXPECT_EQ(grant(otter).type, "avatar");
    EXPECT_FALSE(
        Singleton::user().getFeatureData("Avatars", "avatarsList.otter")["avatarPurchased"].toBool());
    EXPECT_EQ(grant(otter).originalRewardName, "otter");
    EXPECT_EQ(test::copiesOf("sticker_robin"), 3);
    bus().send(NotificationType::CLOSE_REWARD_POPUP);
    EXPECT_TRUE(rewards().getCacheMask().starts_with("11"));
}

TEST_F(Prizes, a_pack_that_an_events_goal_pays_is_opened) {
    test::albumOf({"sticker_robin"});
    EventDef river{.id = "river", .type = "LTM"};
    river.minimap.emplace().goals = {
        {.id = "stop", .rewards = {rewardNamed("extra_pack", 1), rewardNamed("coins", 5)}}};
    UserEventProgressVO::edit("river", [](auto& made) { made.complete("stop"); });
    for (int times = 0; times < 2; ++times) Singleton::eventRewardManager().settle(river);
    EXPECT_EQ(test::copiesOf("sticker_robin"), 1);
    EXPECT_EQ(held("coins"), 95);
}

TEST_F(Prizes, a_heart_without_room_is_dropped_kept_or_replaced) {
    RewardDef heart = rewardNamed("life", 1);
    EXPECT_FALSE(rewards().validateRewardFromRewardDef(heart));
    EXPECT_EQ(rewards().validateRewardFromRewardDef(heart, "", SafeMode::On), heart);

    heart.replacement = "life_or_coins";
    heart.rarity = "rare";
    const RewardDef coins = rewards().validateRewardFromRewardDef(heart).value();
    EXPECT_EQ(coins.toJSONObject(),
              parseJson(R"({"type": "currency", "name": "coins", "asset": "coin", "amount": 10,
        "replacement": "life_or_coins", "rarity": "rare",
        "originalRewardName": "life", "originalRewardAsset": "heart", "originalRewardAmount": 1})"));
    EXPECT_EQ(RewardDef::fromJSONObject(coins.toJSONObject()), coins);
    EXPECT_EQ(rewards().validateRewardFromRewardDef(coins), coins);

    hearts().setNumLife(4);
    EXPECT_EQ(rewards().validateRewardFromRewardDef(coins)->name, "life");
    Singleton::heistManager().setBountyData({rewardNamed("life", 1)});
    Singleton::heistManager().winPopupShouldBeShown(true);
    EXPECT_EQ(rewards().validateRewardFromId("life_or_coins")->name, "coins");
}

static std::vector<rt::Name> allBoosters() {
    std::vector<rt::Name> names(BoosterType::PRE_GAME_BOOSTERS.begin(), BoosterType::PRE_GAME_BOOSTERS.end());
    std::ranges::copy(BoosterType::MID_GAME_BOOSTERS, std::back_inserter(names));
    return names;
}

static void haveOfEachBooster(int count) {
    for (const rt::Name name : allBoosters())
        Singleton::user().adjustBooster(BoosterType::getBoosterType(name), name, count - held(name));
}

TEST_F(Prizes, of_boosters_fill_the_pocket_and_coins_come_for_each_that_finds_no_room) {
    const RewardDef tug = rewardNamed("row_breaker", 1), coins = rewardNamed("coins", 10);
    haveOfEachBooster(18);
    const RewardDef threeTugs = rewardNamed("row_breaker", 3);  // one more than there is room for
    EXPECT_THAT(told(rewards().validateRewardFromRewards({threeTugs})),
                ElementsAre("2 row_breaker", "10 coins"));
    EXPECT_THAT(told(rewards().validateRewardFromRewards({coins, tug, tug, tug})),
                ElementsAre("20 coins", "2 row_breaker"));
    EXPECT_THAT(told(rewards().claimRewards({tug, threeTugs, tug, rewardNamed("rainbow", 2)}, "")),
                ElementsAre("1 row_breaker", "1 row_breaker", "20 coins", "10 coins", "2 rainbow"));
    EXPECT_EQ(held("row_breaker"), 20);

    const std::string mask = rewards().getCacheMask();
    EXPECT_FALSE(rewards().canBeWon(tug));
    EXPECT_THAT(told(rewards().validateRewardFromRewards({coins, tug})), ElementsAre("20 coins"));
    ASSERT_TRUE(Singleton::user().spendCurrency(1, "row_breaker"));
    EXPECT_NE(rewards().getCacheMask(), mask);
    EXPECT_THAT(told(rewards().validateRewardFromRewards({coins, tug})),
                ElementsAre("10 coins", "1 row_breaker"));

    haveOfEachBooster(20);
    ASSERT_TRUE(Singleton::user().spendCurrency(1, "butterfly"));
    const RewardDef any = rewardNamed("any_booster", 1);
    EXPECT_THAT(told(rewards().claimRewards({any, any}, "")), ElementsAre("1 butterfly", "10 coins"));
}

// Collects all prizes in a document.
static void findPrizes(const Value& written, std::vector<Rewards>& prizes) {
    const Value known = Singleton::bootstrapConfig().stored("RewardsConfig");
    const auto isReward = [&](const Value& each) {
        return each.has("amount") && known.has(each["name"].text());
    };
    if (!written.elements().empty() && std::ranges::all_of(written.elements(), isReward))
        return prizes.push_back(parseGSRewards(written));
    for (const Value& each : written.elements()) findPrizes(each, prizes);
    for (const auto& [key, each] : written.members()) findPrizes(each, prizes);
}

TEST_F(Prizes, bring_what_is_read_of_them_also_to_whoever_has_everything) {
    for (const auto& [id, component] : Singleton::collectibleManager().components()) test::obtain({id});
    for (StickerDef* sticker : Singleton::stickerManager().getStickersDefs())
        if (sticker->id() != "sticker_cake") sticker->awardSticker(3);

    std::vector<Rewards> prizes;
    for (const char* document : {"EventsDefaultConfig", "RaceEventRewardsConfig", "DioramaConfig",
                                 "DioramaChestConfig", "ChestConfig", "PageRewardsConfig", "NarrativeConfig",
                                 "SeasonalNarrativeConfig", "CollectiblesConfig"})
        findPrizes(Singleton::bootstrapConfig().stored(document), prizes);
    const rt::Folder content(game.runtime().options().packageFolder, rt::Folder::Access::ReadOnly);
    for (const char* document : {"server/calendar.json", "server/campaigns.json"})
        findPrizes(parseJson(content.read(document).value()), prizes);
    for (const auto& [name, table] : LootConfigVO::get()->definitions)
        for (const auto& [row, reward] : table.loot) prizes.push_back({reward});
    EXPECT_GT(prizes.size(), 100u);

    for (const int inEachPocket : {16, 20})
        for (Rewards prize : prizes) {
            haveOfEachBooster(inEachPocket);
            std::erase_if(
                prize, [](const RewardDef& it) { return it.type == Rewarder::REWARD_TEAM_VS_TEAM_POINTS; });
            const Rewards read = rewards().validateRewardFromRewards(prize);
            const auto all = [](const Rewards& list) {
                std::map<std::string, double> sums;
                for (const RewardDef& it : list)
                    if (!it.isTimed()) sums[it.name] += it.amount;
                return sums;
            };
            std::map<std::string, int> before;
            for (const char* name : {"coins", "uranium", "coal"}) before[name] = held(name);
            for (const rt::Name name : allBoosters()) before[name.text()] = held(name);
            const Rewards granted = rewards().claimRewards(prize, "");
            SCOPED_TRACE(testing::PrintToString(told(prize)) + " as " +
                         testing::PrintToString(told(granted)));
            EXPECT_EQ(granted.empty(), prize.empty());
            EXPECT_THAT(granted, testing::Each(testing::Not(RewardDef())));
            auto sums = all(granted);
            for (const auto& [name, count] : before) EXPECT_EQ(held(name) - count, sums[name]);
            for (const RewardDef& it : read)
                if (!it.isPack() && !it.isTimed() && it.type != Rewarder::REWARD_LOOT_TABLE) {
                    EXPECT_GE(sums[it.name], it.amount);
                }
        }
}

TEST_F(Prizes, of_a_win_that_was_never_shown_are_told_after_the_next_ones_result) {
    for (const int level : {4, 5}) {
        RoundRecord{.level = level}.save();
        UnseenPrizes::addToTheWin({rewardNamed("coins", level)});
        UnseenPrizes::addToTheWin({rewardNamed("pearls", 1)});
    }
    UnseenPrizes::forgetTheWin();
    ASSERT_EQ(UnseenPrizes::all().size(), 1u);
    EXPECT_THAT(told(UnseenPrizes::all()[0].goods), ElementsAre("4 coins", "1 pearls"));
}

TEST_F(Prizes, of_time_are_whole_when_one_hears_of_them) {
    const Rewards hearts{{std::string(Rewarder::REWARD_UNLIMITED_LIVES), "unlimited_lives", "", 1'800'000}};
    for (const int secondsUntilTold : {30, 3600}) {
        UnseenPrizes::add({"it", "", "", Rewarder::claimRewards(hearts, "test")});
        const int granted = Singleton::lifeManager().timeLeftForInfiniteSeconds();
        game.runtime().time().advance(secondsUntilTold);
        UnseenPrizes::forget("it");
        EXPECT_NEAR(Singleton::lifeManager().timeLeftForInfiniteSeconds(),
                    secondsUntilTold < 60 ? granted - secondsUntilTold : 1800, 2);
    }
    for (const char* prize : {"one", "another"})
        UnseenPrizes::add({prize, "", "", Rewarder::claimRewards(hearts, "test")});
    game.runtime().time().advance(7200);
    for (const char* prize : {"one", "another"}) UnseenPrizes::forget(prize);
    EXPECT_NEAR(Singleton::lifeManager().timeLeftForInfiniteSeconds(), 3600, 2);
}

TEST_F(Prizes, a_replacement_that_has_gone_stale_gives_way_to_what_it_replaced) {
    Singleton::user().setCollectionValue("lid", 5);
    EXPECT_FALSE(rewards().validateRewardFromRewardDef({"component", "lid", "", 1}));

    RewardDef pearls = rewardNamed("pearls", 1);
    pearls.replacement = "no such list";
    EXPECT_FALSE(rewards().validateRewardFromRewardDef(pearls));
    pearls.originalRewardName = "uranium";
    pearls.originalRewardAmount = 4;
    EXPECT_THAT(told({grant(pearls)}), ElementsAre("4 uranium"));
}

TEST_F(Prizes, those_of_one_name_add_up_but_a_time_is_no_count) {
    const Rewards merged = rewards().validateRewardFromRewards(
        {rewardNamed("coins", 10), rewardNamed("rainbow", 1), rewardNamed("heist_bag", 1),
         rewardNamed("coins", 5), rewardNamed("unlimited_rainbow", 60'000)});
    EXPECT_THAT(told(merged), ElementsAre("15 coins", "1 rainbow", "1m  rainbow"));
}

TEST_F(Prizes, read_as_a_count_as_a_packs_contents_or_as_a_time) {
    const std::tuple<const char*, double, const char*, const char*> cases[] = {
        {"coins", 400, "x400", "400"},
        {"extra_pack", 4, "4 inside", "4 inside"},
        {"unlimited_lives", 1'800'000, "30m", "30m "},
        {"unlimited_rainbow", 5'400'000, "1.5h", "1h "}};
    for (const auto& [name, amount, byAPicture, bare] : cases) {
        EXPECT_EQ(amountText(rewardNamed(name, amount)), byAPicture);
        EXPECT_EQ(rewardNamed(name, amount).fixedAmount(), bare);
    }
}

TEST_F(Prizes, tickets_and_savings_are_cut_to_the_room_that_is_left) {
    const RewardDef tickets = rewardNamed("weekend_league_key", 3), savings = rewardNamed("vessa_coins", 50);
    EXPECT_TRUE(grant(tickets).empty());
    const std::string mask = rewards().getCacheMask();
    Singleton::assetLoader().loadSceneAtOnce("perm");
    Singleton::eventManager().activate(EventDef{
        .id = "league", .type = "PVP", .subtype = "WL", .noticeImageLg = "coin", .preEvent = {{2e12, 10}}});
    Singleton::user().addEventCurrency(tickets.name, 8);
    EXPECT_EQ(mask, "010000");
    EXPECT_EQ(rewards().getCacheMask(), "010180");
    EXPECT_EQ(grant(tickets).amount, 2);
    EXPECT_TRUE(grant(tickets).empty());
    Singleton::user().addEventCurrency(tickets.name, 2);
    EXPECT_EQ(Rewarder::claimReward(tickets, "").amount, 0);
    EXPECT_EQ(Singleton::user().getEventCurrency(tickets.name), 12);

    Singleton::user().addCurrency(570, "vessa_coins", User::Source::Earned);
    EXPECT_TRUE(grant(savings).empty());  // Vessa's savings jar is not offered now
    EXPECT_EQ(Rewarder::claimReward(savings, "").amount, 30);
    EXPECT_TRUE(Rewarder::claimReward(savings, "").empty());
    EXPECT_EQ(held("vessa_coins"), 600);
}

TEST_F(Prizes, tokens_go_to_the_running_season_however_often_their_prize_is_claimed) {
    test::openSeasonalStory();
    EXPECT_EQ(grant(grant(rewardNamed("seasonal_token", 4))).name, "seasonal_token_lanterns");
    EXPECT_EQ(Singleton::user().getFeatureData("Narrative", "seasonal_token_lanterns"), 8);
}

TEST_F(Prizes, a_pack_is_opened_by_any_claim) {
    test::albumOf({"sticker_robin"});
    RewardDef pack = rewardNamed("extra_pack", 2);
    pack.originalRewardName = "uranium";
    pack.originalRewardAmount = 3;
    const Rewards prize{pack, rewardNamed("coins", 10)};

    EXPECT_THAT(told(rewards().claimStickerRewardsOnly(prize, "")),
                ElementsAre("10 coins", "1 sticker_robin", "1 sticker_robin"));
    EXPECT_THAT(told(rewards().claimRewards({pack}, "")), ElementsAre("1 sticker_robin", "3 uranium"));
    EXPECT_EQ(test::copiesOf("sticker_robin"), 3);
    EXPECT_THAT(told(rewards().claimRewards(prize, "")), ElementsAre("3 uranium", "3 uranium", "10 coins"));
    EXPECT_THAT(told(rewards().claimRewards({rewardNamed("extra_pack", 3)}, "")), ElementsAre("10 coins"));
    EXPECT_EQ(held("coins"), 110);
}

TEST_F(Prizes, enough_duplicates_earn_a_new_component_and_a_full_collection_pays_gems) {
    store("CollectionsConfig", R"({"pitySystem": {"enabled": true, "duplicatedAmount": 2}})");
    test::collectionOf({{"lid", "Rare", "tea"}, {"hook", "Rare", "tackle"}, {"cup", "Uncommon", "tea"}});
    test::obtain({"lid", "hook"});
    RewardDef rare = rewardNamed("component-rare", 1);
    rare.collectible_id = {"tea"};

    for (const auto& [name, duplicate] :
         {std::pair{"lid", true}, {"lid", true}, {"cup", false}, {"lid", true}}) {
        const RewardDef granted = grant(rare);
        EXPECT_EQ(granted.name, name);
        EXPECT_EQ(granted.duplicate, duplicate);
    }
    EXPECT_THAT(
        told({grant(rare, Rewarder::SRC_DUPLICATE_BOX), grant({"unique-component-common", "", "", 1})}),
        ElementsAre("5 uranium", "5 uranium"));
    EXPECT_EQ(Singleton::user().getFeatureData("Components", "duplicatedAmount"), 2);
    EXPECT_TRUE(rewards().getCacheMask().ends_with('0'));
    bus().send(NotificationType::CLOSE_REWARD_POPUP);
    EXPECT_TRUE(rewards().getCacheMask().ends_with('4'));
}

TEST_F(Prizes, a_row_of_loot_is_known_by_its_word) {
    store("ComponentsConfig", R"({"definitions": {"lid": {"component_type": "Epic"}}})");
    store(
        "AvatarsConfig",
        R"({"avatars": [{"id": "otter", "asset": "face", "enabled": true}, {"id": "mine", "enabled": true}]})");
    game.backendSends(R"({"FeaturesConfig": {"avatarFeature": {"enabled": true}}})");
    Singleton::avatarsManager().claimAvatarReward("mine");
    const std::pair<const char*, const char*> cases[] = {
        {"row_breaker", "booster row_breaker add_powerup_row_breaker_square"},
        {"rainbow", "pregame_booster rainbow add_powerup_rainbow_square"},
        {"coins", "currency coins coins_1"},
        {"life", "life life heart"},
        {"unlimited_lives", "unlimited_lives unlimited_lives unlimited_lives_icon_reward"},
        {"unlimited_double_rainbow",
         "unlimited_booster rainbow_double unlimited_double_rainbow_claim_reward"},
        {"coal", "currency coal currency_coal"},
        {"unique-component-rare", "unique-component-rare  component_rare"},
        {"component", "component lid component_epic"},
        {"vessa_coins", "vessa_coins vessa_coins vessaCoins"},
        {"otter", "avatar otter face"},
        {"mine", "  "},
        {"weekend_league_key", "event_currency weekend_league_key weekendLeague_ticket"},
        {"sticker", "sticker sticker lid"},
        {"wheel_jackpot", "loot-table wheel_jackpot "}};
    for (const auto& [word, expected] : cases) {
        const LootTable table = tableOf(
            rt::toJson(Value::object({{"loot_0", Value::object({{"reward_type", word}, {"name", "lid"}})}})));
        const RewardDef row = table.rollForPrize().front();
        EXPECT_EQ(row.type + " " + row.name + " " + row.asset, expected);
    }
    const RewardDef row =
        tableOf(R"({"loot_7": {"reward_type": "coins", "quantity": 3, "collectible_id": "a,b",
        "unique": true, "replacement": "list"}})")
            .loot.get("loot_7");
    EXPECT_EQ(row.toJSONObject(),
              parseJson(R"({"type": "currency", "name": "coins", "asset": "coins_1", "amount": 3,
        "id": "loot_7", "collectible_id": ["a", "b"], "unique": true, "replacement": "list"})"));
}

TEST_F(Prizes, loot_comes_by_weight_or_all_at_once) {
    constexpr auto ROWS = R"({"loot_0": {"reward_type": "coins", "quantity": 1, "weight": 1},
                              "loot_1": {"reward_type": "coins", "quantity": 2, "weight": 3},
                              "loot_2": {"reward_type": "coins", "quantity": 3}})";
    LootTable table = tableOf(ROWS);
    std::map<double, int> times;
    for (int i = 0; i < 2000; ++i) ++times[table.rollForPrize().at(0).amount];
    EXPECT_NEAR(times[1], 500, 70);
    EXPECT_EQ(times[1] + times[2], 2000);
    table.removeRow(table.keys[1]);
    table.weights["loot_0"] = 0;
    EXPECT_THAT(told(table.rollForPrize()), ElementsAre("3 coins"));
    EXPECT_THAT(told(tableOf(ROWS, true).rollForPrize()), ElementsAre("1 coins", "2 coins", "3 coins"));
}

TEST_F(Prizes, a_table_as_a_prize_is_rolled_and_a_missing_or_endless_one_pays_gems) {
    store("LootConfig", R"({"store": "", "definitions": {
        "outer": {"loot": {"loot_0": {"reward_type": "inner", "weight": 1}}},
        "inner": {"giftall": true, "loot": {"loot_0": {"reward_type": "coal", "quantity": 2}, "loot_1": {"reward_type": "coins", "quantity": 9}}},
        "circle": {"loot": {"loot_0": {"reward_type": "circle", "weight": 1}}}}})");
    test::Recorder reports;
    reports.probe->on(Singleton::trackingManager(), TrackingManager::RECORDED,
                      [&] { reports.heard.emplace_back(); });
    const Rewards granted = rewards().claimRewards(
        {{"loot-table", "outer"}, {"loot-table", "gone"}, {"loot-table", "circle"}, rewardNamed("stars", 1)},
        "", Tracking::Off);
    EXPECT_THAT(told(granted), ElementsAre("2 coal", "5 uranium", "5 uranium", "1 stars"));
    EXPECT_EQ(held("coins"), 90);
    EXPECT_EQ(reports.heard.size(), 3u);  // replacements are always reported
}

TEST_F(Prizes, an_extra_one_costs_only_if_it_can_be_given) {
    Singleton::extraRewardManager();
    int missing = 0, closed = 0;
    const auto probe = rt::make<test::Probe>();
    probe->on(bus(), NotificationType::STORE_POPUP_OPEN,
              [&](const StoreWish& wish) { missing = wish.minValue; });
    const auto offer = [&](std::string_view rows) {
        return ExtraRewardOffer{Value::object({{"loot", parseJson(rows)}}), [&] { ++closed; }};
    };
    const auto gems = offer(R"({"a": {"reward_type": "life", "quantity": 1, "weight": 99},
                                "b": {"reward_type": "uranium", "quantity": 5, "weight": 1}})");
    bus().send(NotificationType::CALCULATE_PURCHASABLE_EXTRA_REWARD,
               offer(R"({"a": {"reward_type": "life", "quantity": 1, "weight": 1}})"));
    EXPECT_EQ(held("coins"), 90);

    Singleton::user().addCurrency(7, "coins", User::Source::Earned);
    for (int i = 0; i < 4; ++i) bus().send(NotificationType::CALCULATE_PURCHASABLE_EXTRA_REWARD, gems);
    bus().send(NotificationType::CALCULATE_ADVERTISEMENT_EXTRA_REWARD, gems);
    EXPECT_THAT((std::array{held("coins"), held("uranium"), missing, closed}), ElementsAre(7, 20, 23, 5));
}

TEST_F(Prizes, a_vaults_amount_lies_within_its_range) {
    auto row =
        rt::readRecord<HeistRewardDef>(parseJson(R"({"name": "coins", "minAmount": 3, "maxAmount": 5})"));
    std::set<double> amounts;
    for (int i = 0; i < 100; ++i) row.calculateRewardAmount(), amounts.insert(row.amount);
    EXPECT_THAT(amounts, ElementsAre(3, 4, 5));
}
