#include "board/definitions/LevelDef.h"
#include "board/session/Board.h"
#include "data/formats/Json.h"
#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/collections/boxes/BoxRewardSequence.h"
#include "features/collections/boxes/MysteryBoxRewardPopup.h"
#include "features/level/keepplaying/LastResortPopup.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/rewards/RewardGeneralSystem.h"
#include "features/store/OfferConditionsManager.h"
#include "features/store/PiggyBankManager.h"
#include "features/store/StoreManager.h"
#include "features/store/offers/PregameOfferElement.h"
#include "services/analytics/TrackingManager.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "support/Player.h"
#include "support/Services.h"
#include "ui/boardview/GameView.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;

namespace {

// Three prices (1.99, 4.99, 9.99) with three discounts each; the offers start at the middle price with the
// middle discount.
void setUpLadder(std::string_view letters) {
    Value prices = Value::array();
    for (const char* size : {"tiny", "small", "medium"})
        prices.add(
            parseJson(
                R"({"enabled": true, "payerStates": ["PU"], "discounts": [{"enabled": true, "amount": 10},
                       {"enabled": false, "amount": 15}, {"enabled": true, "amount": 20}, {"enabled": true, "amount": 30}]})")
                .set("sku", std::string("com.vantor.hollowmere.bundle_").append(size))
                .set("states", parseJson(letters)));
    const Value ladder = Value::object({{"defaultPrice", 1},
                                        {"defaultDiscount", 1},
                                        {"approachToLastPrice", Value::array({"old", "new"})},
                                        {"prices", prices}});
    Singleton::bootstrapConfig().store("OfferStatesConfig", Value::object({{"Sale", ladder}}));
}

// Returns the next offer, such as "small20": the small bundle with 20 percent off. Each offer gets a new
// manager, as in the game.
std::string showAgain(bool afterAPurchase = false) {
    OfferConditionsManager ladder("Sale");
    Value saved = Singleton::user().getFeatureData("Sale", UserData::DM_OFFER_DATA);
    if (afterAPurchase) saved.set("offerPayed", true);
    ladder.initData(saved);
    if (saved.isObject()) ladder.calculateNextState();
    const CurrencyStoreObject offer = ladder.getStoreObjectBasedOnData().value();
    return offer.name.substr(7) + std::to_string(offer.discountAmount);
}

TEST(Ladder, takes_a_step_at_each_showing_and_stops_at_its_ends) {
    const std::pair<const char*, std::vector<std::string>> walks[] = {
        {R"(["D"])", {"small20", "small30", "tiny10", "tiny20", "tiny30"}},
        {R"(["U"])", {"small20", "small10", "medium30", "medium20", "medium10"}},
        {R"(["PD"])", {"small20", "tiny20", "tiny30", "tiny30"}},
        {R"(["PU"])", {"small20", "medium20", "medium10", "medium10"}},
        {R"(["D", "S", "?"])", {"small20", "small20", "small20", "small30", "small30"}}};
    for (const auto& [letters, offers] : walks) {
        test::Services game;
        setUpLadder(letters);
        for (const std::string& offer : offers) EXPECT_EQ(showAgain(), offer) << letters;
    }
}

TEST(Ladder, a_purchase_runs_the_payers_letters_once) {
    test::Services game;
    setUpLadder(R"(["D"])");
    showAgain();
    EXPECT_EQ(showAgain(true), "medium20");
    EXPECT_EQ(showAgain(), "medium30");
}

TEST(Ladder, begins_at_the_price_nearest_to_what_was_paid_last_and_a_tie_goes_to_the_dearer) {
    const std::pair<double, const char*> firstOffers[] = {
        {0.99, "tiny20"}, {2.99, "tiny20"}, {6.99, "small20"}, {7.49, "medium20"}, {50, "medium20"}};
    for (const auto& [paid, offer] : firstOffers) {
        test::Services game;
        Value items = BootstrapConfig::getConfig("StoreConfig");
        for (const auto& [sku, cost, time] : {std::tuple{"old", 4.99, 1}, {"new", paid, 2}}) {
            items.set(sku, Value::object({{"type", "currency"}, {"sku", sku}, {"costOverride", cost}}));
            Singleton::user().setPurchaseData(sku, Value::object({{"last_purchase_ut", time}}));
        }
        Singleton::bootstrapConfig().store("StoreConfig", items);
        Singleton::storeManager().init();
        setUpLadder(R"(["S"])");
        EXPECT_EQ(showAgain(), offer) << paid;
    }
}

TEST(Losing, brings_a_video_at_the_second_try_and_the_helicopter_after_the_third) {
    test::Player game;
    game.enterWithOneMove(79);
    ASSERT_TRUE(Singleton::user().spendCurrency(50, "coins"));
    const auto runOutOfMoves = [&](int moves) {
        for (; moves > 0; --moves) {
            game.waitForTheBoard();
            game.swipeOnce();
        }
        ASSERT_TRUE(game.waitFor("OOMRevampPopup/giveUpButton"));
    };
    for (int attempt = 1; attempt <= 3; ++attempt) {
        SCOPED_TRACE(attempt);
        runOutOfMoves(1);
        EXPECT_FALSE(game.shows("zivuzodeduButton"));
        ASSERT_EQ(game.shows("variantAdButton"), attempt == 2);
        if (attempt == 2) {
            game.press("variantAdButton");
            game.press("AdvertPoster/done");
            game.wait(3);  // the video's popup slides away
            runOutOfMoves(3);
        }
        game.giveUp();
        game.press("RetryRevampPopup/replayButton");
        game.press("PregameRevampPopup/button_next");
    }
    runOutOfMoves(1);
    EXPECT_TRUE(game.waitFor("zivuzodeduButton"));
}

TEST(PregameOffer, goes_with_the_tap_and_counts_as_bought_only_once_it_is_paid) {
    test::Player game;
    game.toHub();
    const CurrencyStoreObject bundle{
        Singleton::storeManager().getStoreItem("bundle", "pregame_offer").value()};
    for (const bool pays : {false, true}) {
        int gone = 0;
        auto& offer = game.stage().add<PregameOfferElement>([&] { ++gone; });
        offer.init(bundle);
        offer.setY(500);
        game.press("PregameOfferElement/purchaseButton");
        EXPECT_EQ(gone, 1);
        game.press(pays ? "PhoneSheet/pay" : "PhoneSheet/cancel");
        game.press(pays ? "buybutton" : "okButton");
        game.wait(1);
        EXPECT_EQ(game.coins(), 90 + pays * bundle.amount);
        EXPECT_EQ(Singleton::user().getBundleBought("pregame_offer"), pays);
    }
}

TEST(LastResort, costs_its_coins_and_clears_the_board_without_a_move) {
    test::Player game;
    game.toLevel(8);
    game.waitForTheBoard();
    Singleton::user().addCurrency(100, "coins", User::Source::Earned);
    auto& view = *GameMainScreen::instance()->boardView();
    EXPECT_FALSE(LastResortPopup::offer(view, {parseJson(R"({"storeObjectId": "unknown"})")}));

    std::string heard;
    std::set<ObjectId> before;
    for (const GameObject* piece : game.board().objectsByColumn()) before.insert(piece->id());
    LastResortPopup::offer(view, {parseJson(R"({"storeObjectId": "lastResortSoft"})"),
                                  [&] { heard += "declined"; }, [&] { heard += "blown up"; }});
    game.press("buyButton");
    game.wait(1);
    EXPECT_FALSE(game.board().interactable());
    game.wait(3);
    EXPECT_EQ(heard, "blown up");
    EXPECT_EQ(game.coins(), 70);
    EXPECT_TRUE(game.waitUntil([&] { return game.board().settled(); }));
    const auto isOld = [&](const GameObject* piece) { return before.contains(piece->id()); };
    EXPECT_LT(std::ranges::count_if(game.board().objectsByColumn(), isOld), std::ssize(before) / 2);
}

TEST(LastComponent, is_offered_after_the_last_but_one_and_the_boxs_callback_waits_for_the_end) {
    for (const bool buys : {true, false}) {
        test::Player game;
        game.toHub(40);
        game.wait(4);
        CollectibleManager& collections = Singleton::collectibleManager();
        const std::string id = collections.getUnownedComps("Common").at(0).collectible_id;
        const Components set = collections.componentsOf(id);
        for (std::size_t index = 1; index < set.size(); ++index)
            collections.claimComponent(set[index].component_id);
        Singleton::user().addCurrency(100, "uranium", User::Source::Earned);

        Singleton::mysteryBoxLoaderController().loadSetId(id);
        game.wait(1);
        int ends = 0;
        game.open<MysteryBoxRewardPopup>(set.back())->setExitCallback([&] { ++ends; });
        const auto seeTheBoxThrough = [&] {
            game.press("tapArea");
            game.press("continueButton");
            game.wait(5);
        };
        seeTheBoxThrough();
        EXPECT_EQ(ends, 0);
        game.press(buys ? "LastComponentPopup/buyButton" : "LastComponentPopup/closeButton");
        buys ? seeTheBoxThrough() : game.wait(1);
        EXPECT_EQ(ends, 1);
        EXPECT_EQ(collections.hasComponentByName(set.front().component_id), buys);
        EXPECT_EQ(Singleton::user().getCurrencyBalance("uranium") < 100, buys);
    }
}

TEST(LastComponent,
     is_offered_once_all_boxes_of_a_purchase_are_open_and_a_row_shows_no_piece_before_its_box) {
    test::Player game;
    game.toHub(40);
    game.wait(4);
    CollectibleManager& collections = Singleton::collectibleManager();
    const Components set =
        collections.componentsOf(collections.getUnownedComps("Common").at(0).collectible_id);
    ASSERT_EQ(set.size(), 3u);
    Rewards granted;
    for (const std::string& id : {set[1].component_id, set[2].component_id}) {
        collections.claimComponent(id);
        granted.push_back({.type = "component", .name = id, .amount = 1});
    }
    BoxRewardSequence::show({}, granted, BoxRewardSequence::DuplicateBoxes::Kept);
    for (const char* held : {"1 / 3", "2 / 3"}) {
        EXPECT_FALSE(game.shows("LastComponentPopup")) << held;
        game.press("tapArea");
        game.press("continueButton");
        game.wait(1);
        EXPECT_EQ(game.textOf("actionTF"), held);
        game.wait(4);
    }
    EXPECT_TRUE(game.shows("LastComponentPopup"));
}

TEST(Savings, are_also_won_as_prizes_at_home_and_in_a_level) {
    test::Player game;
    game.toHub(50);
    for (const int held : {50, 100}) {
        Singleton::rewardGeneralSystem().claimRewards({rewardNamed("vessa_coins", 50)}, "test");
        EXPECT_EQ(Singleton::piggyBankManager().currentScore(), held);
        if (held == 50) game.enterFromTheHub();
    }
}

TEST(Savings, grow_with_a_win_up_to_the_brim) {
    test::Player game;
    game.toHub(50);
    PiggyBankManager& jar = Singleton::piggyBankManager();
    ASSERT_TRUE(jar.enabled());
    EXPECT_FALSE(jar.canPurchase());
    const auto worthOf = [&](int id) {
        LevelDef level;
        level.numericId = id;
        return jar.getScoreByLevel(level);
    };
    EXPECT_GT(worthOf(51), 0);
    EXPECT_EQ(worthOf(60), 2 * worthOf(51));  // a Hard level
    Singleton::user().addCurrency(jar.totalScore() - 1, "vessa_coins", User::Source::Earned);
    game.enterFromTheHub();
    game.winAndGoHome();
    EXPECT_EQ(jar.currentScore(), jar.totalScore());
    EXPECT_TRUE(jar.canPurchase());

    std::vector<int> reported;
    test::Recorder ear;
    ear.probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const Value& event) {
        if (event["event_id"] == "vessasSavings") reported.push_back(event["task_assig_qty"].toInt());
    });
    LevelDef next;
    next.numericId = 52;
    jar.onLevelWin(next);
    EXPECT_EQ(reported, std::vector{jar.totalScore()});
}

}  // namespace
