// Covers KeepPlayingPopup and ExtraMoves.
#include "Rounds.h"
#include "features/level/keepplaying/AreYouSureRevampPopup.h"
#include "features/level/keepplaying/DBAdditionPersistence.h"
#include "features/level/keepplaying/KeepPlayingController.h"
#include "features/level/keepplaying/OutOfMovesHelper.h"
#include "features/level/keepplaying/legacy/LostList.h"
#include "features/level/keepplaying/legacy/PreFailSlider.h"
#include "features/store/StoreManager.h"
#include "runtime/text/TextField.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "support/Adverts.h"

using namespace game;
using namespace test;

namespace {

struct OutOfMoves : testing::Test {
    Player game;

    OutOfMoves() {
        game.toHub(12);
        game.toLevel(12);
        game.waitForTheBoard();
    }
    static int movesLeft() { return Player::board().matchManager().moveLeft(); }
};

TEST_F(OutOfMoves, each_continue_costs_more_and_gives_more_after_the_second) {
    setCoins(360);
    for (const auto& [price, moves] : {std::pair{90, 5}, {120, 5}, {150, 7}}) {
        runOutOfMoves(game);
        const int coins = game.coins();
        EXPECT_EQ(game.textOf("costText"), std::to_string(price));
        game.press("OOMRevampPopup/playButton");
        EXPECT_EQ(game.coins(), coins - price);
        EXPECT_EQ(movesLeft(), moves);
        game.wait(1);
    }
    EXPECT_EQ(DBAdditionPersistence::getInstance().getBuyTier(), 3);
}

TEST_F(OutOfMoves, whoever_swipes_on_buys_nothing) {
    setCoins(100);
    Player::board().matchManager().forceLose();
    ASSERT_TRUE(game.waitToSee("OOMRevampPopup"));
    constexpr rt::Point FRUIT{320, 870};
    for (int i = 0; i < 6; ++i) {
        game.swipe(FRUIT, {FRUIT.x + 20, FRUIT.y});
        game.wait(0.25);
    }
    EXPECT_EQ(game.coins(), 100);
    ASSERT_TRUE(game.shows("OOMRevampPopup"));
    EXPECT_TRUE(game.find("OOMRevampPopup/playButton")->globalBounds().contains(FRUIT));
}

TEST_F(OutOfMoves, whoever_swipes_on_starts_no_video) {
    offerVideosForMoves();
    videos(Videos::Show);
    runOutOfMoves(game);
    game.wait(1);
    const rt::Point fruit = game.find("OOMRevampPopup/variantAdButton")->globalBounds().center();
    game.swipe(fruit, {fruit.x + 20, fruit.y});
    EXPECT_FALSE(game.waitToSee("AdvertPoster", 1));
}

TEST_F(OutOfMoves, the_back_key_gives_up_only_once_the_question_could_be_read) {
    runOutOfMoves(game);
    game.wait(1);
    for (const bool stillAsks : {true, true, true, false}) {
        game.press(rt::Key::Back);
        game.wait(0.35);
        EXPECT_EQ(game.shows("AreYouSureRevampPopup"), stillAsks);
    }
}

TEST_F(OutOfMoves, the_back_key_that_ends_a_video_or_the_phones_news_does_not_give_up_too) {
    offerVideosForMoves();
    videos(Videos::Show);
    game.phone().alwaysAnswer("notification", "");
    runOutOfMoves(game);
    game.press("giveUpButton");
    game.wait(1);
    const auto endTwice = [this](std::string_view shown) {
        ASSERT_TRUE(game.waitToSee(shown));
        game.wait(0.5);
        for (int twice = 0; twice < 2; ++twice) {
            game.press(rt::Key::Back);
            game.wait(0.3);
            EXPECT_TRUE(!game.shows(shown) && game.shows("AreYouSureRevampPopup")) << shown;
        }
    };
    game.press("AreYouSureRevampPopup/variantAdButton");
    endTwice("AdvertPoster");

    game.runtime().enterBackground();
    game.runtime().step(3 * 3600);
    game.runtime().enterForeground();
    endTwice("PhoneSheet/dismiss");
}

TEST(OutOfHearts, whoever_looks_for_coins_buys_nothing_by_a_swipe_in_the_shop) {
    Player game;
    game.toHub(93);
    game.toLevel(93);
    runOutOfMoves(game);
    setCoins(0);
    Singleton::lifeManager().setNumLife(0);
    game.giveUp();
    game.press("RetryRevampPopup/exitButton");
    game.press("OutOfLivesPopUp/Buy_button");
    game.wait(1.2);  // at home, the badges appear meanwhile
    const rt::Point price = game.find("bundle_tiny/purchaseButton")->globalBounds().center();
    game.swipe(price, {price.x - 64, price.y});
    game.wait(1);
    EXPECT_FALSE(game.shows("PhoneSheet/pay"));
}

TEST(OutOfMovesOf, every_kind_of_level_says_what_is_missing) {
    constexpr std::pair<int, const char*> LEVELS[] = {{16, "Treasures still in the ground: 5"},
                                                      {63, "Flames still burning: "},
                                                      {104, "Other goals still to go: 3"}};
    for (const auto& [level, missing] : LEVELS) {
        Player game;
        game.toHub(level);
        game.toLevel(level);
        game.waitForTheBoard();
        runOutOfMoves(game);
        EXPECT_THAT(game.textOf("mainText"), testing::HasSubstr(missing));
    }
}

TEST(OutOfMovesOf, a_dig_counts_its_treasure_and_what_else_was_ordered) {
    Player game;
    game.toHub(95);
    game.toLevel(95);
    game.waitForTheBoard();
    runOutOfMoves(game);
    const int treasure = Player::board().goals.front().left();
    EXPECT_THAT(game.textOf("mainText"),
                testing::AllOf(testing::HasSubstr("in the ground: " + std::to_string(treasure)),
                               testing::HasSubstr("Still to collect: ")));

    Player::board().goals.front().current += treasure;
    bus().send(GameLoopEvent::BOARD_READY);
    EXPECT_THAT(game.textOf("mainText"), testing::Not(testing::HasSubstr("in the ground")));
}

TEST_F(OutOfMoves, whoever_is_short_comes_back_from_the_store_to_a_button_that_works) {
    setCoins(89);
    runOutOfMoves(game);
    game.press("OOMRevampPopup/playButton");
    game.wait(1);
    game.press(rt::Key::Back);
    game.wait(1);
    EXPECT_EQ(game.coins(), 89);
    EXPECT_EQ(movesLeft(), 0);

    setCoins(90);
    game.press("giveUpButton");
    game.wait(1);
    game.press("AreYouSureRevampPopup/playButton");
    EXPECT_EQ(game.coins(), 0);
    EXPECT_EQ(movesLeft(), 5);
}

TEST_F(OutOfMoves, endless_hearts_of_the_first_move_hold_for_the_whole_level) {
    Singleton::lifeManager().addInfiniteTime(60'000);
    game.swipeOnce();
    game.wait(70);
    EXPECT_FALSE(Singleton::lifeManager().infiniteActive());
    runOutOfMoves(game);
    game.press("giveUpButton");
    EXPECT_EQ(game.textOf("heartText"), "Endless hearts");
}

TEST_F(OutOfMoves, coins_from_the_store_buy_the_moves_once_and_the_report_has_their_tier) {
    std::vector<std::pair<std::string, int>> reports;
    const auto probe = rt::make<Probe>();
    probe->on(bus(), NotificationType::STORE_BUY, [&reports](const StoreSale& sale) {
        if (sale.type == "postgame_booster")
            reports.emplace_back(sale.item["source"].toString(),
                                 DBAdditionPersistence::getInstance().getBuyTier());
    });
    setCoins(10);
    runOutOfMoves(game);
    game.press("OOMRevampPopup/playButton");
    game.wait(1);
    for (int pack = 0; pack < 2; ++pack)
        Singleton::storeManager().getStoreObject("com.vantor.hollowmere.coins_1")->buy();
    EXPECT_EQ(game.coins(), 10 + 200 - 90);
    EXPECT_EQ(movesLeft(), 5);
    EXPECT_EQ(reports, (decltype(reports){{"dbAddition", 1}}));
}

TEST_F(OutOfMoves, a_video_pays_once_a_day_on_a_level_and_leaves_the_price_alone) {
    offerVideosForMoves();
    runOutOfMoves(game);
    EXPECT_EQ(game.textOf("variantAdMoves"), "+3");
    game.press("variantAdButton");
    game.wait(0.1);
    EXPECT_EQ(movesLeft(), 3);
    game.wait(1);
    runOutOfMoves(game);
    EXPECT_FALSE(game.shows("variantAdButton"));
    EXPECT_EQ(game.textOf("costText"), "90");

    for (const auto& [hours, offered] : {std::pair{23, false}, {2, true}}) {
        game.runtime().step(hours * 3600);
        EXPECT_EQ(Singleton::adVideoManager().adHelper().setupAdOpportunityIfAvailableDTEHelper(), offered);
    }
}

TEST_F(OutOfMoves, the_twin_of_the_video_keeps_its_own_count_and_lets_the_price_climb) {
    offerVideosForMoves();
    Singleton::bootstrapConfig().store(
        ConfigsNames::ADS_CONFIG,
        rt::parseJson(
            R"({"ads": {"OOM": {"opportunityMethod": 1, "defaultReward": "keep_playing_ad_tier_1"}}})"));
    runOutOfMoves(game);
    auto& popup = game.the<BaseUIBuilderPopup>("OOMRevampPopup");
    game.find("mainText")->setName("_adButtonTF");
    PreFailAdHelper& twin = Singleton::adVideoManager().adHelper_OOM();
    ASSERT_TRUE(twin.setupAdOpportunityIfAvailableDTE(popup));
    twin.determineRewardsForAd();
    EXPECT_EQ(game.textOf("adButtonTF"), "Free +3");

    twin.onVideo();
    game.wait(0.1);
    EXPECT_EQ(movesLeft(), 3);
    EXPECT_EQ(Player::board().matchManager().numFails(), 1);
    EXPECT_EQ(popup.state(), BaseUIBuilderPopup::State::Closing);
    EXPECT_FALSE(twin.setupAdOpportunityIfAvailableDTE(popup));
    EXPECT_TRUE(Singleton::adVideoManager().adHelper().setupAdOpportunityIfAvailableDTEHelper());
}

TEST_F(OutOfMoves, a_video_that_fails_turns_into_the_offer_for_coins) {
    offerVideosForMoves();
    test::videos(test::Videos::Fail);
    runOutOfMoves(game);
    game.press("variantAdButton");
    game.wait(0.1);
    EXPECT_EQ(movesLeft(), 0);
    EXPECT_TRUE(game.shows("prizeCoin") && game.waitFor("OOMRevampPopup/playButton", 1));
}

TEST_F(OutOfMoves, beside_the_helicopter_a_video_promises_what_it_pays) {
    offerVideosForMoves();
    pass("offers", "zivuzodedu");
    runOutOfMoves(game);
    game.wait(2);
    EXPECT_TRUE(game.showsText("+3"));
    game.press("OOMRevampPopup/playButton");
    game.wait(0.1);
    EXPECT_EQ(movesLeft(), 3);
}

TEST_F(OutOfMoves, only_the_helicopters_own_bundle_brings_free_moves) {
    pass("offers", "zivuzodedu");
    Singleton::user().setFeatureData("SessionQuantitySale", "sales.zivuzodedu", 4);
    runOutOfMoves(game);
    EXPECT_EQ(Singleton::user().getFeatureData("SessionQuantitySale", "sales.zivuzodedu"), 0);
    game.press("zivuzodeduButton");
    Singleton::storeManager().getStoreObject("com.vantor.hollowmere.coins_1")->buy();
    EXPECT_EQ(movesLeft(), 0);

    const int coins = game.coins();
    game.press("PhoneSheet/pay");
    game.wait(0.1);
    EXPECT_EQ(movesLeft(), 5);
    EXPECT_EQ(game.coins(), coins + 150);
    game.wait(1);
    EXPECT_FALSE(game.shows("OOMRevampPopup"));
}

TEST_F(OutOfMoves, a_bundles_unlimited_hearts_come_with_it_alone_and_also_after_its_popup_has_gone) {
    CurrencyStoreObject bundle =
        *Singleton::storeManager().getStoreObject("com.vantor.hollowmere.bundle_tiny");
    bundle.grantsUnlimitedLives = true;
    rt::make<BundlePurchase>(bundle, [] { ADD_FAILURE(); })->request();
    Singleton::storeManager().getStoreObject("com.vantor.hollowmere.coins_1")->buy();
    EXPECT_FALSE(Singleton::lifeManager().infiniteActive());
    game.press("PhoneSheet/pay");
    game.wait(0.1);
    EXPECT_TRUE(Singleton::lifeManager().infiniteActive());
}

TEST_F(OutOfMoves, the_price_shown_is_the_price_charged_and_a_raised_one_brings_a_mallet) {
    struct Priced : IExtraMovesController {
        const char* prices;
        explicit Priced(const char* list) : prices(list) {}
        std::optional<AbstractStoreObject> getStoreObject(std::string_view key) const override {
            auto item = Singleton::storeManager().getStoreItem("postgame_booster", key);
            item->variations.set("numFails", rt::parseJson(prices));
            return item;
        }
        rt::Ref<UIBuilderUIElement> getDisplayObject(std::string_view, bool) const override { return {}; }
        void addBuyTier() override {}
    };
    struct Case {
        const char* prices;
        int level, price, mallets;
    };
    const auto mallets = [] { return Singleton::user().getBooster("booster", "single_block_breaker"); };
    for (const Case& entry : {Case{"[]", 7, 150, 0},
                              {"[900, 1200]", 7, 1200, 1},
                              {"[1, 2, 950.7, 4]", 6, 950, 0},
                              {"[1, 2, 0, 40]", 7, 40, 0},
                              {"[1, 0]", 7, 150, 0}}) {
        Player::board().matchManager().setNumFails(3);
        setCoins(entry.price);
        const int before = mallets();
        const auto offer = rt::make<KeepPlayingController>(
            entry.level, KeepPlayingController::Buttons::Single, rt::make<Priced>(entry.prices));
        EXPECT_EQ(offer->sumPay(), entry.price) << entry.prices;
        offer->onKeepPlayingCoins(
            [](auto outcome) { EXPECT_EQ(outcome, KeepPlayingController::Outcome::Paid); });
        EXPECT_EQ(game.coins(), 0) << entry.prices;
        EXPECT_EQ(mallets() - before, entry.mallets) << entry.prices;
    }
}

TEST_F(OutOfMoves, each_map_remembers_its_last_level_across_a_restart) {
    for (const auto& [level, map] : {std::pair{11, ""}, {12, ""}, {12, ""}, {12, "TVT"}})
        DBAdditionPersistence::getInstance().addThreshold(level, map);
    game.wait(3);
    game.restart();
    game.toTitle();
    const DBAdditionPersistence& counts = DBAdditionPersistence::getInstance();
    EXPECT_EQ(counts.getThreshold(11, ""), 0);
    EXPECT_EQ(counts.getThreshold(12, ""), 2);
    EXPECT_EQ(counts.getThreshold(12, "TVT"), 1);
}

TEST_F(OutOfMoves, the_video_follows_the_rule_of_its_zone) {
    const std::pair<const char*, bool> cases[] = {
        {R"({"opportunityMethod": 1, "impressionsPerLevel": 1, "numberOfAttemptsBeforeAvailable": 1})", true},
        {R"({"opportunityMethod": 1, "impressionsPerLevel": 1, "numberOfAttemptsBeforeAvailable": 2})",
         false},
        {R"({"opportunityMethod": 1})", false},
        {R"({"opportunityMethod": 2, "impressionsPerLevel": 1, "goalsRemainingRatioForOpportunity2": 1})",
         true},
        {R"({"opportunityMethod": 2, "impressionsPerLevel": 1, "goalsRemainingRatioForOpportunity2": 0.25})",
         false},
        {R"({"opportunityMethod": 2, "impressionsPerLevel": 1})", false},
        {R"({"impressionsPerLevel": 1})", false},
    };
    Singleton::user().incrementLevelFails(Singleton::user().currentMapLevel());
    for (const auto& [zone, offered] : cases) {
        test::offerVideos("OOM", zone);
        EXPECT_EQ(Singleton::adVideoManager().adHelper().setupAdOpportunityIfAvailableDTEHelper(), offered)
            << zone;
    }
}

TEST_F(OutOfMoves, the_older_popup_sells_the_same_moves) {
    Player::board().matchManager().setMove(Player::board().matchManager().move() + movesLeft());
    setCoins(100);
    Recorder ear(NotificationType::KEEP_PLAYING);
    game.open<PreFailSlider>(levelNumber(12));
    // The popup still counts the heart that the open level has taken.
    EXPECT_EQ(game.textOf("hearthud/lifeText"), std::to_string(game.hearts() + 1));
    game.press("continue_button");
    game.wait(1.5);
    EXPECT_EQ(game.coins(), 10);
    EXPECT_EQ(ear.heard.size(), 1u);
    EXPECT_FALSE(game.shows("PreFailSlider") || game.shows("coin_hud"));
}

TEST_F(OutOfMoves, a_streak_or_a_pot_that_would_go_is_named_before_the_level_is_given_up) {
    setCoins(1000);
    for (const auto& [wins, chips, cost] : {std::tuple{0, 0, "The heart is gone"},
                                            {2, 0, "The heart is gone\nYour streak ends"},
                                            {0, 16, "The heart is gone\nRasko keeps your chips"}}) {
        activate(R"({"id": "run", "type": "WSE", "winstreak": {"goals": [{"amount": 1}]}})");
        activate(R"({"id": "table", "type": "HRE", "pointCollector": {}})");
        UserEventProgressVO::edit("run", [wins](auto& progress) { progress.currentProgress = wins; });
        Singleton::eventManager().runningPot()->pointCollector->totalPoints = chips;
        runOutOfMoves(game);
        game.press("giveUpButton");
        game.wait(1);
        EXPECT_EQ(game.textOf("heartText"), cost);
        game.press("AreYouSureRevampPopup/playButton");
        game.wait(1);
    }
}

TEST_F(OutOfMoves, an_old_level_has_prizes_at_stake_only_beyond_the_end_of_the_map) {
    activate(R"({"id": "cup", "type": "EOC", "eoc": {}})");
    RoundRecord::edit([](RoundRecord& round) { round.isNewest = false; });
    LevelDef level = levelNumber(12);
    for (const char* source : {"", "cup"}) {
        level.source = source;
        const auto popup = game.open<AreYouSureRevampPopup>(level);
        EXPECT_EQ(game.shows("rewardsLayout/RewardElement"), level.source == "cup");
        popup->closePopUp();
        game.wait(1);
    }
}

TEST_F(OutOfMoves, a_faulty_event_does_not_hide_what_the_others_would_lose) {
    for (
        const char* entry :
        {R"({"id": "tug", "type": "TVT", "badgeImage": "rope"})",
         R"({"id": "run", "type": "WSE", "badgeImage": "van", "winstreak": {"goals": [{"amount": 1}, {"amount": 3}, {"amount": 5}]}})"})
        activate(entry);
    Singleton::sessionFlags().minimapCurrentFlow = "tug";
    UserEventProgressVO::edit("run", [](auto& progress) { progress.currentProgress = 4; });
    EXPECT_EQ(listWhatIsLost(levelNumber(12), {}), (std::vector<PreFailItem::Entry>{{2, "van"}}));
}

}  // namespace
