// Covers StoreGoods.
#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/events/EventManager.h"
#include "features/quests/DailyLoginManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreUtils.h"
#include "features/store/platform/StoreFake.h"
#include "features/store/platform/StoreMobile.h"
#include "features/store/platform/StoreWrapper.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/texts/MoneyText.h"
#include "support/Avatars.h"
#include "support/Kills.h"
#include "support/Player.h"
#include "support/Services.h"
#include "ui/popups/GenericPopup.h"

#include <gmock/gmock.h>

using namespace game;
using namespace NotificationType;
using rt::parseJson, rt::Value;
using test::bus;
using testing::ElementsAre;

namespace {

int held(std::string_view name) {
    return Singleton::user().getCurrencyBalance(name);
}

AbstractStoreObject sold(std::string_view type, std::string_view name) {
    return Singleton::storeManager().getStoreItem(type, name).value();
}

AbstractStoreObject itemOf(std::string_view json) {
    return rt::readRecord<AbstractStoreObject>(parseJson(json));
}

void reportPaid(std::string_view shortName, std::string_view transaction) {
    StoreWrapper::store()->dispatchEventWith(
        StoreEvent::PURCHASE_FULFILLED,
        Value::object({{"productIdentifier", "com.vantor.hollowmere." + std::string(shortName)},
                       {"transaction", Value::object({{"_transactionIdentifier", transaction}})}}));
}

struct Goods : testing::Test {
    Goods() { Singleton::lifeManager().init(5, 20, 300); }
    test::Services game;
};

struct Buying : testing::Test {
    Buying() { game.toHub(); }

    PurchaseFlowManager::Answer noteAs(std::string what) {
        return [this, what](bool bought) { answers.push_back(what + (bought ? " bought" : " refused")); };
    }
    static PurchaseFlowManager& flow() { return Singleton::purchaseFlowManager(); }
    void standInAPopup() { game.open<GenericPopup>("an offer", ""); }

    std::vector<std::string> answers;
    test::Player game;
};

}  // namespace

TEST_F(Goods, the_catalogue_has_the_designed_prices) {
    const std::tuple<const char*, const char*, int> prices[] = {
        {"pregame_booster", "butterfly", 60},
        {"pregame_booster", "x_breaker", 75},
        {"pregame_booster", "rainbow_double", 180},
        {"booster", "single_block_breaker", 90},
        {"booster", "column_breaker", 120},
        {"life", "whatever", 10},
        {"postgame_booster", "keep_playing_tier_1", 90},
        {"postgame_booster", "keep_playing_tier_7", 270},
        {"uranium", "gems_2", 500}};
    for (const auto& [type, name, price] : prices) EXPECT_EQ(sold(type, name).price(), price) << name;
    EXPECT_FALSE(Singleton::storeManager().getStoreItem("booster", "rainbow"));
}

TEST_F(Goods, an_item_is_on_offer_from_its_start_until_just_before_its_end) {
    const double now = double(rt::now());
    const std::tuple<double, double, bool> cases[] = {
        {-1, -1, true}, {now, now + 1, true}, {now + 1, -1, false}, {-1, now, false}};
    for (const auto& [start, end, enabled] : cases)
        EXPECT_EQ((AbstractStoreObject{.visible = true, .startTime = start, .endTime = end}.enabled()),
                  enabled);
    EXPECT_FALSE(AbstractStoreObject().enabled());
}

TEST_F(Goods, a_broken_record_costs_only_itself_and_a_sale_needs_a_sku) {
    Singleton::bootstrapConfig().store("StoreConfig", parseJson(R"({"a": {"type": "life", "amount": 1},
        "broken": {"type": "bundle", "objects": 7}, "b": {"type": "life", "amount": 2}})"));
    Singleton::bootstrapConfig().store(
        "CascadeSalesStoreConfig",
        parseJson(
            R"({"free": {"type": "bundle"}, "paid": {"type": "bundle", "sku": "falls", "pricePerUnit": 2, "amount": 1}})"));
    StoreManager& store = Singleton::storeManager();
    store.init();
    EXPECT_EQ(store.life()->amount, 2);
    EXPECT_EQ(store.getStoreItems("bundle").size(), 1u);
    EXPECT_EQ(store.getStoreObject("falls")->cost(), 2);
    EXPECT_TRUE(game.complainedOf("broken"));
}

TEST_F(Goods, the_price_is_taken_and_the_goods_are_given_or_neither) {
    struct Case {
        const char *item, *goods;
        int coinsLeft, goodsHeld;
    };
    const Case cases[] = {
        {R"({"type": "booster", "name": "row_breaker", "amount": 1, "price_per_unit": 2.5})", "row_breaker",
         87, 1},
        {R"({"type": "booster", "name": "row_breaker", "amount": 3, "costOverride": 87.5})", "row_breaker",
         87, 1},
        {R"({"type": "unlimited_lives", "amount": 600000, "costOverride": 88})", "unlimited_lives", 87, 0},
        {R"({"type": "life", "amount": 2, "price_per_unit": 1})", "life", 85, 7},
        {R"({"type": "uranium", "amount": 20, "costOverride": 5})", "uranium", 80, 20},
        {R"({"type": "lastComponentRare", "costOverride": 15, "currency_type": "uranium"})", "uranium", 80,
         5},
        {R"({"type": "keys", "amount": 3, "costOverride": 30})", "keys", 80, 0},
        {R"({"type": "stars", "amount": -3, "costOverride": 30})", "stars", 80, 0},
        {R"({"type": "narrative", "amount": 1, "costOverride": 30})", "pearls", 80, 0},
        {R"({"type": "pearls", "amount": 8, "price_per_unit": 10})", "pearls", 0, 8}};
    test::Recorder ear(STORE_BUY);
    for (const Case& c : cases) {
        ear.heard.clear();
        const bool bought = itemOf(c.item).buy();
        EXPECT_EQ(held("coins"), c.coinsLeft) << c.item;
        EXPECT_EQ(held(c.goods), c.goodsHeld) << c.item;
        EXPECT_EQ(ear.heard.size(), bought) << c.item;
    }
}

TEST_F(Goods, of_other_features_are_handed_to_them_and_cost_nothing_if_those_have_no_use_for_them) {
    GenericQuestManager& quests = Singleton::questManager();
    test::switchAvatarsOn({"otter"});
    Singleton::dailyLoginManager().currentDay = 3;  // day 3 gives a booster; coins would upset the sums
    quests.addEventQuest("pie", {.id = "pie"});
    Singleton::eventManager().activate(EventDef{
        .id = "pie",
        .minimap = rt::readRecord<EventMiniMapDef>(rt::parseJson(R"({"goals": [{}], "currency": "key"})"))});
    const std::tuple<const char*, const char*, bool> cases[] = {{"questBoost", "pie", true},
                                                                {"questBoost", "gone", false},
                                                                {"quest_extension", "", true},
                                                                {"dailyQuestExtendExpired", "", true},
                                                                {"avatar", "otter", true},
                                                                {"avatar", "otter", false},
                                                                {"sticker", "sticker_robin-H", true},
                                                                {"sticker", "sticker_robin-H", false},
                                                                {"sticker", "gone", false},
                                                                {"keys", "", true},
                                                                {"heartBackLife", "", true}};
    for (const auto& [type, name, isSold] : cases) {
        const int before = held("coins");
        EXPECT_EQ((AbstractStoreObject{.type = type, .name = name, .amount = 3, .costOverride = 7}.buy()),
                  isSold)
            << type;
        EXPECT_EQ(before - held("coins"), isSold ? 7 : 0) << type;
    }

    const auto now = rt::now();
    EXPECT_EQ(quests.getEventQuest("pie")->boostEndTime(), now + 3);
    EXPECT_EQ(UserEventProgressVO::of("pie").questBoostEndTime, now + 3);
    EXPECT_EQ(Singleton::stickerManager().getStickerDef("sticker_robin-H")->unlockedAt(), now);
    EXPECT_TRUE(Singleton::user().getFeatureData("Avatars", "avatarsList.otter")["avatarPurchased"].toBool());
    EXPECT_EQ(quests.questLog().questsExpirationTime(), now + quests.questLog().getQuestTimerExtension());
    EXPECT_THAT((std::array{Singleton::dailyLoginManager().currentDay, held("keys")}), ElementsAre(4, 3));
    EXPECT_EQ(Singleton::user().getFeatureData("Avatars", "spend"), parseJson(R"({"coins": 49})"));
    EXPECT_EQ(Singleton::user().getFeatureData("Avatars", "purchased"), parseJson(R"({"livesPurchase": 3})"));
}

TEST(Purchases, a_kill_at_any_moment_leaves_the_price_or_the_goods) {
    for (const bool inBackground : {false, true}) {
        test::Kills kills;
        {
            test::Services game;
            game.wait(10);
            if (inBackground) game.runtime().enterBackground();
            kills.during(game, [] { EXPECT_TRUE(sold("pregame_booster", "butterfly").buy()); });
        }
        for (const test::TempFolder& leftBehind : kills.saves) {
            test::Services game({.storageFolder = leftBehind.path()});
            EXPECT_EQ(held("coins") + 20 * held("butterfly"), 90) << inBackground;
            EXPECT_TRUE(held("butterfly") == 3 || &leftBehind != &kills.saves.back());
        }
    }
}

// A payment sheet puts the game into the background. After a restart, the phone reports the purchase again.
TEST(Payments, a_kill_in_the_background_neither_loses_the_goods_nor_doubles_them) {
    test::Kills kills;
    {
        test::Game game;
        game.toHub();
        game.wait(2);
        game.runtime().enterBackground();
        kills.during(game, [] { reportPaid("coins_1", "first"); });
    }
    for (const test::TempFolder& leftBehind : kills.saves) {
        test::Game game({.ground = {.storageFolder = leftBehind.path()}});
        game.toHub();
        reportPaid("coins_1", "first");
        EXPECT_EQ(held("coins"), 190);
    }
}

TEST_F(Goods, playing_on_brings_the_moves_of_the_copy_that_was_bought) {
    test::Recorder ear(STORE_BUY, CONTINUED, KEEP_PLAYING);
    MovesOffer offer;
    ear.probe->on(bus(), KEEP_PLAYING, [&](const MovesOffer& heard) { offer = heard; });
    AbstractStoreObject moves = sold("postgame_booster", "keep_playing_tier_3");
    moves.rewards.set("moves", 7);
    EXPECT_TRUE(moves.buy({.buyCostOverride = 40}));
    EXPECT_EQ(offer.extraMoves, 7);
    EXPECT_EQ(moves.price(), 150);
    EXPECT_TRUE(sold("postgame_booster", "keep_playing_ad_tier_1").buy());
    EXPECT_EQ(offer.extraMoves, 3);
    EXPECT_EQ(held("coins"), 50);
    EXPECT_THAT(ear.heard, ElementsAre("storeBuy", "continued", "keepPlaying", "continued", "keepPlaying"));
}

TEST_F(Goods, bundles_subscriptions_and_the_savings_give_what_they_hold) {
    User& user = Singleton::user();
    CurrencyStoreObject bundle{itemOf(R"({"type": "bundle", "amount": 500, "sku": "a.b", "costOverride": 4.99,
        "source": "zivuzodedu", "discountAmount": 30, "objects": [null,
        {"type": "booster", "name": "gone", "amount": 1}, {"type": "booster", "name": "rainbow", "amount": 3},
        {"type": "uranium", "amount": 4}, {"type": "extend_lives_cap", "amount": 8},
        {"type": "life", "amount": 2}, {"type": "lives_renewal_timer", "amount": 100}, {"type": "unlimited_lives", "amount": 7200000}]})")};
    bundle.buy();
    EXPECT_THAT(
        (std::array{held("coins"), held("rainbow"), held("uranium"), held("life"), held("unlimited_lives")}),
        ElementsAre(590, 3, 4, 8, 7200));
    EXPECT_EQ(Singleton::lifeManager().replenishTime(), 100);
    EXPECT_TRUE(user.isPayer());

    bundle.type = "subscription";
    bundle.buy();
    EXPECT_EQ(held("coins"), 590);
    EXPECT_EQ(user.getPurchases()["a_b"]["purchase_qty"], 2);
    EXPECT_EQ(user.getZivuzodeduPurchaseData("4_99-30")["purchase_qty"], 2);

    user.addCurrency(410, "vessa_coins", User::Source::Earned);
    CurrencyStoreObject{itemOf(R"({"type": "currency", "name": "vessaSavings_1", "amount": 5})")}.buy();
    EXPECT_EQ(held("coins"), 1000);
    EXPECT_EQ(held("vessa_coins"), 0);
    game.wait(1);
    game.restart(20'000);
    Singleton::lifeManager().init(8, 20, 300);
    EXPECT_EQ(held("life"), 8);  // a bundle's hearts stop at the cap
}

TEST_F(Goods, a_booster_that_was_bought_as_unlimited_is_not_sold_again_meanwhile) {
    EXPECT_TRUE(
        itemOf(R"({"type": "unlimited_booster", "name": "unlimited_extra_moves", "amount": 60000})").buy());
    const AbstractStoreObject moves = sold("pregame_booster", "plus_extra_moves");
    EXPECT_FALSE(moves.buy());
    game.wait(61);
    EXPECT_TRUE(moves.buy());
    EXPECT_EQ(held("coins"), 0);
}

TEST(Prices, of_the_phone_are_written_as_the_players_language_does) {
    test::Player game({.launch = {.language = "de-DE"}});
    game.toHub(30);
    game.press("storeTab");
    EXPECT_TRUE(game.waitUntil([&game] { return game.showsText("1,99 $"); }, 3));
}

TEST_F(Goods, prices_in_money_are_written_to_the_cent) {
    const AbstractStoreObject item = itemOf(R"({"costOverride": 4.99, "discountAmount": 20})");
    EXPECT_EQ(StoreManager::getFormatCurrency(item), "$4.99");
    EXPECT_EQ(item.getFormatCurrencyWithDiscount(), "$3.99");
    EXPECT_EQ(dollarsText(1234.5), "$1,234.50");
    EXPECT_THAT(StoreUtils::GetStoreFakeValue("", 4.99, 2), testing::ContainsRegex("9.98"));
    EXPECT_THAT(StoreUtils::GetStoreFakeValue("", 4.99, 1.5), testing::ContainsRegex("7.48"));
    EXPECT_TRUE(StoreFactory::getStoreImplementation({}, "desktop").as<StoreFake>());
    EXPECT_TRUE(StoreFactory::getStoreImplementation({}, "amazon").as<StoreMobile>());
}

TEST(Payments, wait_for_the_player_and_are_granted_once_also_over_a_restart) {
    test::Game game;
    game.toTitle();
    reportPaid("coins_2", "first");
    reportPaid("unheard_of", "second");
    EXPECT_EQ(held("coins"), 90);
    {
        const test::Recorder ear(STORE_BUY, CURRENCY_PURCHASE_COMPLETED, PURCHASE_SUCCESS);
        game.toHub();
        EXPECT_THAT(ear.heard, ElementsAre("storeBuy", "currencyPurchaseCompleted", "purchaseSuccess"));
    }
    EXPECT_TRUE(game.complainedOf("unheard_of"));
    game.restart();
    game.toHub();
    reportPaid("coins_2", "first");
    EXPECT_EQ(held("coins"), 640);

    const User& user = Singleton::user();
    EXPECT_TRUE(user.isLapsedPayer(4.99, 1));
    EXPECT_FALSE(user.isLapsedPayer(5, 1));
    EXPECT_FALSE(user.isLapsedPayer(4.99, 86'400'000));
}

TEST_F(Buying, a_booster_is_bought_once_after_its_popup_and_not_if_that_is_left) {
    const test::Recorder ear(PurchaseFlowManager::PURCHASE_COMPLETE);
    const AbstractStoreObject rockets = sold("pregame_booster", "butterfly");
    flow().askAndBuy(rockets, noteAs("first"));
    flow().askAndBuy(rockets, noteAs("second"));
    game.wait(1);
    game.press(rt::Key::Back);
    game.wait(1);
    flow().askAndBuy(rockets, noteAs("third"));
    game.press("Buy_button");
    game.tap("Buy_button");
    game.wait(2);
    EXPECT_THAT(answers, ElementsAre("second refused", "first refused", "third bought"));
    EXPECT_EQ(ear.heard.size(), 2u);
    EXPECT_EQ(held("coins"), 30);
    EXPECT_EQ(held("butterfly"), 3);
}

TEST_F(Buying, a_player_who_is_short_at_home_is_led_to_the_stores_page_and_buys_nothing_later) {
    StoreWish page;
    test::Recorder ear(CHANGE_CURRENT_SCREEN);
    ear.probe->on(bus(), STORE_SCREEN_TAB_CHANGE, [&](const StoreWish& heard) { page = heard; });
    flow().buy(sold("booster", "row_breaker"), noteAs("tug"));
    EXPECT_EQ(page.tabId, "coins");
    EXPECT_EQ(page.minValue, 30);
    EXPECT_EQ(ear.heard.size(), 1u);
    reportPaid("coins_1", "1");
    EXPECT_THAT(answers, ElementsAre("tug refused"));
    EXPECT_EQ(held("row_breaker"), 0);
}

TEST_F(Buying, the_stores_page_refuses_all_that_waited_so_that_later_coins_stay) {
    standInAPopup();
    flow().buy(sold("postgame_booster", "keep_playing_tier_7"), noteAs("moves"));
    flow().buy(itemOf(R"({"type": "lastComponentRare", "costOverride": 15, "currency_type": "uranium"})"),
               noteAs("component"));
    EXPECT_THAT(answers, ElementsAre("component refused", "moves refused"));
    reportPaid("coins_2", "1");
    EXPECT_EQ(held("coins"), 640);
}

TEST_F(Buying, keys_for_an_event_that_has_just_ended_are_refused_and_cost_nothing) {
    flow().buy(itemOf(R"({"type": "keys", "amount": 1, "costOverride": 30, "currency_type": "coins"})"),
               noteAs("keys"));
    EXPECT_THAT(answers, ElementsAre("keys refused"));
    EXPECT_EQ(held("coins"), 90);
}

TEST_F(Buying, a_purchase_waits_for_coins_and_hears_only_of_its_own_outcome) {
    standInAPopup();
    flow().buy(sold("postgame_booster", "keep_playing_tier_7"), noteAs("moves"));
    flow().buy(sold("pregame_booster", "butterfly"), noteAs("rockets"));
    reportPaid("coins_1", "1");
    EXPECT_THAT(answers, ElementsAre("rockets bought"));
    reportPaid("coins_2", "2");
    game.press("PurchaseCompletePopup/buybutton");
    game.wait(1);
    EXPECT_THAT(answers, ElementsAre("rockets bought", "moves bought"));
    EXPECT_EQ(held("coins"), 90 - 60 + 100 + 550 - 270);
}

TEST_F(Buying, leaving_the_store_refuses_and_unlimited_hearts_make_a_refill_needless) {
    standInAPopup();
    AbstractStoreObject refill = sold("life", "life");
    refill.costOverride = 5000;
    flow().buy(refill, noteAs("left"));
    game.press("RevampStorePopup/closeButton");
    game.wait(1);
    refill.suppressCoinStore = true;
    flow().buy(refill, noteAs("without a store"));
    refill.suppressCoinStore = false;
    flow().buy(refill, noteAs("needless"));
    Singleton::lifeManager().addInfiniteTime(600'000);
    reportPaid("coins_1", "1");
    EXPECT_THAT(answers, ElementsAre("left refused", "without a store refused", "needless bought"));
    EXPECT_EQ(held("coins"), 190);
}

TEST_F(Buying, a_top_up_that_is_too_small_and_wants_no_store_leaves_the_purchase_waiting) {
    standInAPopup();
    flow().buy(sold("postgame_booster", "keep_playing_tier_7"), noteAs("moves"));
    const test::Recorder ear(STORE_POPUP_OPEN);
    CurrencyStoreObject{itemOf(R"({"type": "currency", "amount": 5, "suppressCoinStore": true})")}.buy();
    EXPECT_EQ(ear.heard.size() + answers.size(), 0u);
    reportPaid("coins_2", "1");
    EXPECT_THAT(answers, ElementsAre("moves bought"));
}

TEST_F(Buying, gems_that_are_bought_in_their_store_pay_for_what_waits) {
    game.toLevel(3);
    game.waitForTheBoard();
    flow().buy(itemOf(R"({"type": "lastComponentRare", "costOverride": 15, "currency_type": "uranium"})"),
               noteAs("component"));
    EXPECT_TRUE(game.waitToSee("UraniumStorePopup", 2));
    flow().buy(itemOf(R"({"type": "uranium", "amount": 10, "costOverride": 5})"), noteAs("too few"));
    flow().buy(itemOf(R"({"type": "uranium", "amount": 10, "costOverride": 5})"), noteAs("enough"));
    EXPECT_THAT(answers, ElementsAre("too few bought", "enough bought", "component bought"));
    EXPECT_EQ(held("uranium"), 5);
}
