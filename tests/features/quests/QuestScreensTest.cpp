#include "QuestGround.h"
#include "board/session/GameController.h"
#include "features/events/EventManager.h"
#include "features/hub/bottom/BottomHUDPopup.h"
#include "features/level/keepplaying/legacy/LostList.h"
#include "features/quests/CollectionPurchaseBoostPopup.h"
#include "features/quests/DailyLoginManager.h"
#include "features/quests/daily/WheelPopups.h"
#include "features/quests/panel/QuestRow.h"
#include "features/tutorial/TutorialManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/gs/GS.h"
#include "services/player/LocalPersist.h"
#include "services/player/ServerTimeManager.h"
#include "support/Adverts.h"
#include "support/Gallery.h"
#include "support/TestBoard.h"
#include "support/TestServer.h"
#include "support/Tutorials.h"
#include "ui/PrizeWheel.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace {

using namespace game;
using namespace NotificationType;
using rt::parseJson, rt::Value, test::bus, test::DAY, test::held, test::HOUR, test::Player, test::quests;
using testing::ElementsAre, testing::IsEmpty;

void openTheQuests(Player& game) {
    game.press("QuestBadge");
    ASSERT_TRUE(game.waitFor("buttonClose"));
    game.wait(0.5);
}

void takeThePrize(Player& game) {
    game.press("RewardPopup/playButton");
    game.wait(1);
}

void leave(double seconds) {
    QuestLog& log = quests().questLog();
    log.fromJSONObject(log.toJSONObject().set("quests_expiration", rt::now() + seconds * 1000));
}

// ---- quests ----

TEST(QuestRoad, a_won_level_advances_three_quests_one_is_claimed_and_tomorrow_brings_new_ones) {
    Player game({.documents = {{"QuestsConfigV2", parseJson(R"({"definitions": {
        "a": {"id": "a", "ftue": true, "difficulty": "Medium", "quest_type": "Tries", "target": "first", "quantity": 1,
              "description": "quest_first_try", "loot_id": "quest_med_01"},
        "b": {"id": "b", "ftue": true, "difficulty": "Medium", "quest_type": "Drink Collection", "target": "red",
              "quantity": 9999, "description": "quest_fruit", "loot_id": "quest_med_01"},
        "c": {"id": "c", "ftue": true, "difficulty": "Hard", "quest_type": "Star Collection", "target": "stars",
              "quantity": 3, "description": "quest_stars", "loot_id": "quest_hard_01"},
        "1": {"id": "1", "difficulty": "Hard", "quest_type": "Win Streak", "target": "winStreak", "quantity": 7,
              "description": "quest_streak", "loot_id": "quest_hard_01"}}})")}}});
    game.toHub(17);
    BootstrapConfig::getLevelDictionary().find(17)->setMoves(99);
    openTheQuests(game);
    EXPECT_TRUE(game.showsText("Collect 9999 strawberries"));
    game.press("easy_quest/goBtn");
    game.wait(1);
    if (game.shows("FTUERevampPopup")) game.press("buttonNext");
    game.press("PregameRevampPopup/button_next");
    game.waitForTheBoard();
    game.winAndGoHome();

    const int fruit = quests().getActiveQuest("b")->requirement()->count();
    EXPECT_TRUE(fruit > 0 && fruit % 3 == 0) << fruit;
    openTheQuests(game);
    game.press(rt::Key::Back);
    EXPECT_TRUE(game.waitToSee("QuestBadge/checkMark", 5)) << "the prizes still wait";
    openTheQuests(game);
    const int coins = held("coins");
    test::Recorder ear(QUEST_CLAIMED_TRIGGER);
    game.press("easy_quest/claimBtn");
    takeThePrize(game);
    EXPECT_EQ(held("coins"), coins + 20);
    EXPECT_TRUE(game.shows("easy_quest/checkImg") && !game.shows("easy_quest/claimBtn"));
    EXPECT_EQ(ear.heard.size(), 1u);

    game.runtime().time().advance(DAY);
    EXPECT_TRUE(game.waitFor("PendingRewardPopup/claimButton"));
    EXPECT_THAT((std::array{held("coins"), held("uranium")}), ElementsAre(coins + 20, 15));
    EXPECT_TRUE(game.showsText("Win 7 levels in a row"));
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST(QuestRoad, the_prize_of_one_whose_row_is_gone_is_told_at_home) {
    Player game;
    game.toHub(17);
    QuestLog& log = quests().questLog();
    log.fromJSONObject(
        log.toJSONObject().set({"active_quests", "of last year"}, parseJson(R"({"complete": true,
        "rewards": [{"type": "currency", "name": "uranium", "asset": "gem", "amount": 15}]})")));
    Singleton::user().updateQuests();
    game.restart();
    game.toHub(17);
    ASSERT_TRUE(game.waitToSee("PendingRewardPopup", 20));
    EXPECT_EQ(held("uranium"), 15);
}

TEST(QuestRoad, the_board_is_tallied_until_the_fanfare_and_a_loss_lists_what_it_costs) {
    Player game;
    game.toLevel(17);
    game.waitForTheBoard();
    quests().addEventQuest(
        "basket",
        {.id = "basket", .quest_type = "PowerUp Combo", .target = "powerUpCombo", .forEvent = true});
    const auto tally = [](std::string_view what) {
        const QuestTrackers& all = quests().explodeCollectData();
        const auto found = std::ranges::find(all, what, &QuestTracker::objectType);
        return found == all.end() ? 0 : found->count;
    };
    struct Reporter : BoardListener {
        void onExplode(const GameObject& piece) override { quests().onExplode(piece); }
    } reporter;
    quests().resetCounters();
    test::TestBoard board("--gbgyp/"
                          "gb--byo/"
                          "brgb--y/"
                          "rgbrgbr");
    reporter.listenTo(board->bus());
    board.swap(0, 3, test::Right).swap(2, 2, test::Right);
    EXPECT_EQ(tally("powerUpCombo"), 2);
    EXPECT_GT(tally("green"), 0);
    GameObject& layered = board.at(0, 0);
    const int before = tally(nameOf(layered.color()));
    layered.explodeNum = 1;
    for (const int hits : {1, 2}) {
        layered.explodeCount = hits;
        quests().onExplode(layered);
        EXPECT_EQ(tally(nameOf(layered.color())), before + hits - 1) << "only the last hit counts";
    }
    layered.explodeNum = layered.explodeCount = 0;
    const int green = tally("green");
    bus().send(PLAY_FANFARE);
    board.swap(4, 1, test::Right);
    EXPECT_EQ(tally("powerUpCombo") + tally("green"), 2 + green);

    const auto lost = listWhatIsLost(*BootstrapConfig::getLevelDictionary().find(17), std::nullopt);
    ASSERT_EQ(lost.size(), 1u);
    EXPECT_EQ(std::tie(lost[0].amount, lost[0].icon), std::tuple(2, "qst_icon_powerUpCombo"));
    bus().send(FAIL_GAME);
    EXPECT_THAT(quests().explodeCollectData(), IsEmpty());
}

TEST(QuestRoad, the_tutorial_leads_to_the_first_claim_once) {
    Player game({.tutorials = true});
    game.toTitle();
    Singleton::user().setNarrativeFTUEShown(true);
    game.toHub(17);
    ASSERT_TRUE(game.waitUntil([] { return Singleton::tutorialManager().active(); }));
    game.press("QuestBadge");
    game.press("easy_quest/claimBtn");
    takeThePrize(game);
    EXPECT_TRUE(game.showsText("pay gems"));
    bus().send(TAP);
    EXPECT_FALSE(Singleton::tutorialManager().started());

    game.restart();
    game.pressPlay();
    game.wait(8);
    EXPECT_FALSE(Singleton::tutorialManager().started());
    EXPECT_EQ(held("coins"), 100);
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST(QuestsPanel, the_last_claim_brings_a_new_set_that_keeps_the_time_only_in_the_second_generation) {
    for (const auto& [questV2, hoursLeft, hoursForTheNext] :
         {std::tuple{true, 5, 5}, {true, 1, 25}, {false, 5, 24}}) {
        Player game({.documents = {{"CollectionsConfig", Value::object({{"questV2", questV2}})}}});
        game.toHub(17);
        QuestLog& log = test::startTheFirstQuests();
        leave(hoursLeft * HOUR);
        for (const auto& quest : log.activeQuests) quest->forceComplete();
        openTheQuests(game);
        for (int claims = 0; claims < 3; ++claims) {
            game.press("claimBtn");
            takeThePrize(game);
        }
        EXPECT_THAT((std::array{held("coins"), held("uranium")}), ElementsAre(120, 15));
        EXPECT_TRUE(!game.shows("claimBtn") && !game.shows("checkImg") && game.shows("easy_quest/goBtn"));
        EXPECT_NEAR(double(*log.questsExpirationTime() - rt::now()) / 1000 / HOUR, hoursForTheNext, 0.1);
        EXPECT_THAT(game.complaints(), IsEmpty());
    }
}

TEST(QuestsPanel, a_component_that_was_not_claimed_in_time_is_shown_with_its_picture) {
    Player game({.documents = {{"LootConfig", parseJson(R"({"questsV2": {"quest_easy_01": {"loot": {
        "loot_0": {"reward_type": "component-common", "quantity": 1}, "loot_1": {"reward_type": "coins", "quantity": 5}}}}})")}}});
    game.toHub(30);
    test::startTheFirstQuests();
    quests().resetAllQuests();
    game.press("PendingRewardPopup/claimButton");
    EXPECT_EQ(held("coins"), 95);
    EXPECT_FALSE(game.complainedOf("texture"));
}

TEST(QuestsPanel, every_shipped_quest_has_its_icon_its_prize_and_words_that_fit) {
    for (const bool questV2 : {true, false}) {
        Player game({.documents = {{"CollectionsConfig", Value::object({{"questV2", questV2}})}}});
        game.toHub(17);
        for (const QuestVO& def : quests().getQuestsDef()) {
            auto& row = game.stage().add<QuestRow>(rt::make<Quest>(def));
            row.setY(100);
            EXPECT_THAT(test::flawsOfWhatShows(game), IsEmpty()) << def.id;
            EXPECT_TRUE(game.shows("QuestRow/rewardAmount")) << def.id;
            row.removeFromParent();
        }
    }
}

TEST(QuestsPanel, sells_time_only_near_the_end_and_for_its_price) {
    Player game;
    game.toHub(17);
    test::offerVideos("QuestExtension", R"({"extensionTimer": 7200000})");
    QuestLog& log = test::startTheFirstQuests();
    const auto minutesLeft = [&] { return (*log.questsExpirationTime() - rt::now()) / 60'000 + 1; };
    const auto reopenWith = [&](double seconds) {
        if (game.shows("buttonClose")) game.press("buttonClose");
        leave(seconds);
        openTheQuests(game);
    };
    // The second value is the time left just after a purchase.
    for (const double left : {5 * HOUR, 4 * HOUR - 60}) {
        reopenWith(left);
        EXPECT_FALSE(game.shows("buyMoreTimer"));
    }
    reopenWith(3 * HOUR + 10);
    EXPECT_FALSE(game.shows("buyMoreTimer"));
    EXPECT_TRUE(game.waitToSee("buyMoreTimer")) << "whoever reads on sees it come";

    reopenWith(600);
    test::videos(test::Videos::Fail);
    game.press("watchVideoBtn");
    game.press("GenericPopup/okButton");
    EXPECT_EQ(minutesLeft(), 10);
    test::videos(test::Videos::AreWatched);
    game.press("watchVideoBtn");
    game.wait(1);
    EXPECT_EQ(minutesLeft(), 120);

    reopenWith(600);
    game.press("purchaseBtn");
    game.wait(1);
    EXPECT_THAT((std::array<std::int64_t, 2>{held("coins"), minutesLeft()}), ElementsAre(40, 240));
    EXPECT_FALSE(game.shows("buyMoreTimer"));

    reopenWith(600);
    game.press("purchaseBtn");
    game.wait(1);
    EXPECT_THAT((std::array<std::int64_t, 2>{held("coins"), minutesLeft()}), ElementsAre(40, 10));
    EXPECT_FALSE(game.shows("BottomHUDPopup"));
}

TEST(QuestsPanel, a_second_tap_on_a_prize_neither_buys_time_nor_drops_the_quests) {
    for (const char* beneath : {"purchaseBtn", "cancelBtn"}) {
        Player game;
        game.toHub(17);
        const QuestLog& log = test::startTheFirstQuests();
        leave(3 * HOUR);
        openTheQuests(game);
        const Quests before = log.activeQuests;
        const rt::Point finger = game.find(beneath)->globalBounds().center();
        game.press("claimBtn");
        ASSERT_TRUE(game.waitFor("RewardPopup/playButton"));
        game.wait(1);
        for (int taps = 0; taps < 2; ++taps, game.wait(0.6)) game.tap(finger);
        EXPECT_FALSE(game.shows("RewardPopup")) << beneath;
        EXPECT_EQ(held("coins"), 100) << beneath;
        EXPECT_EQ(log.activeQuests, before) << beneath;
    }
}

TEST(QuestsPanel, a_video_completes_its_own_quest_and_no_other_and_a_quest_without_a_level_says_so) {
    Player game({.documents = {{"QuestsConfigV2", parseJson(R"({"definitions": {
        "a": {"id": "a", "ftue": true, "difficulty": "Medium", "quest_type": "Ad", "quantity": 1,
              "description": "quest_video", "loot_id": "quest_med_01"},
        "b": {"id": "b", "ftue": true, "difficulty": "Medium", "quest_type": "Win Streak", "target": "winStreak",
              "quantity": 1, "description": "quest_streak", "loot_id": "quest_med_01"},
        "c": {"id": "c", "ftue": true, "difficulty": "Hard", "quest_type": "Heist", "target": "plays",
              "quantity": 1, "description": "quest_heist_plays", "loot_id": "quest_hard_01"}}})")}}});
    game.toHub(17);
    test::offerVideos("QuestFinish");
    openTheQuests(game);
    EXPECT_EQ(game.textOf("easy_quest/goBtn"), "Watch");
    game.press("easy_quest/goBtn");
    game.wait(1);
    EXPECT_THAT(test::progressOfTheSet(), ElementsAre("1/1", "0/1", "0/1"));
    EXPECT_TRUE(game.shows("easy_quest/claimBtn"));

    game.press("hard_quest/goBtn");
    EXPECT_TRUE(game.waitFor("GenericPopup/okButton"));
    EXPECT_TRUE(game.showsText("No level helps"));
}

TEST(QuestsPanel, a_quest_about_the_cellar_leads_to_its_door) {
    Player game({.documents = {{"QuestsConfigV2", parseJson(R"({"definitions": {
        "a": {"id": "a", "ftue": true, "difficulty": "Medium", "quest_type": "Heist", "target": "plays",
              "quantity": 1, "description": "quest_heist_plays", "loot_id": "quest_med_01"}}})")}}});
    game.toHub(60);
    for (const char* greeting : {"HeistHelpPopup", "HeistIntroPopup"}) {
        EXPECT_TRUE(game.waitFor(greeting));
        game.press(rt::Key::Back);
        game.wait(1);
    }
    openTheQuests(game);
    game.press("easy_quest/goBtn");
    EXPECT_TRUE(game.waitFor("HeistSeasonPopup"));
}

TEST(BottomPopup, shows_one_section_at_a_time_and_closes_with_one_tap) {
    Player game;
    game.toHub(30);
    int closed = 0;
    game.open<BottomHUDPopup>("heist", [&] { ++closed; });
    EXPECT_FALSE(game.shows("quest_panel") || game.shows("helpBtn") || game.shows("buttonReturn"));
    game.press("questsBtn");
    EXPECT_TRUE(game.shows("quest_panel") && !game.shows("questsBtn/off") && game.shows("mysteryBoxBtn/off"));
    game.press("mysteryBoxBtn");
    EXPECT_TRUE(!game.shows("quest_panel") && game.shows("questsBtn/off"));
    game.press("questsBtn");
    EXPECT_TRUE(game.shows("quest_panel"));

    test::Recorder ear(TAP, BOTTOM_HUD_SHOW);
    game.press("buttonClose");
    game.wait(1);
    EXPECT_THAT(ear.heard, ElementsAre("tap", "bottomHudShow"));
    EXPECT_EQ(closed, 1);
}

TEST(BottomPopup, stays_through_a_tutorial_whose_hint_lifts_what_it_is_given_and_puts_it_back) {
    Player game;
    game.toHub(30);
    const auto popup = game.open<BottomHUDPopup>("quests");
    rt::DisplayObject& gems = *game.find("hard_quest/tagHard");
    const auto [home, place] = std::pair(gems.parent(), gems.globalBounds().center());
    popup->uraniumHint().display = gems;
    test::beginTutorial();
    game.wait(0.1);
    bus().send(TUTORIAL_SHOW_URANIUM);
    game.press(rt::Key::Back);
    bus().send(BOTTOM_HUD_POPUP_CLOSE, Value::object());
    game.wait(0.5);
    EXPECT_EQ(gems.parent(), &game.stage());
    EXPECT_NEAR(gems.globalBounds().center().y, place.y, 1);
    EXPECT_EQ(popup->state(), BottomHUDPopup::State::Open);

    bus().send(BOTTOM_HUD_POPUP_CLOSE);
    EXPECT_EQ(popup->state(), BottomHUDPopup::State::Closing);
    EXPECT_EQ(gems.parent(), home);
    EXPECT_EQ(gems.scaleX(), 1);
}

TEST(QuestBoost, is_paid_once_however_fast_the_finger) {
    Player game;
    game.toHub(17);
    const QuestVO def{.id = "basket",
                      .quest_type = "Score Type",
                      .target = "score",
                      .forEvent = true,
                      .boosterBonusType = "multiplier",
                      .boosterBonusAmount = 2,
                      .boosterBonusPrice = 30,
                      .boosterBonusTimePurchase = 5'400'000};
    quests().addEventQuest("basket", def);
    game.open<CollectionPurchaseBoostPopup>(def);
    EXPECT_THAT(game.texts(), testing::IsSupersetOf({"100%", "1h ", "Boost for 30"}));
    const rt::Point button = *game.reachablePointOf(*game.find("coinsButton"));
    game.tap(button);
    game.tap(button);
    game.wait(1);
    const Quest& basket = *quests().getEventQuest("basket");
    EXPECT_EQ(held("coins"), 60);
    EXPECT_TRUE(basket.isBoostActive());
    EXPECT_EQ(Singleton::localPersist().localData().pendingPopups["basket.CollectionPurchaseBoostPopup"],
              false);
    EXPECT_NEAR(double(basket.boostEndTime() - rt::now()), 5'400'000, 3000);
}

TEST(QuestBoost, for_a_video_is_shorter_and_free_and_shows_before_a_level) {
    Player game({.documents = {{"FirstTryWinConfig", parseJson(R"({"enabled": false})")}}});
    game.toHub(17);
    Singleton::eventManager().activate(
        EventDef::from(parseJson(R"({"id": "basket", "type": "COE", "collection":
        {"questObject": {"quest_type": "Drink Collection", "target": "red", "forEvent": true, "boosterBonusType": "fixed",
                         "boosterBonusAmount": 5, "boosterBonusPrice": 30, "boosterBonusTimeAd": 900000}}})")));
    test::offerVideos("QuestRewardBoost", R"({"chance": {"chance": 1}})");
    bus().send(MAP_READY);
    NamedPopups::display("CollectionPurchaseBoostPopup", {.eventId = "basket"});
    EXPECT_THAT(game.texts(), testing::IsSupersetOf({"+5", "15m "}));
    game.press("adsButton");
    game.wait(2);
    EXPECT_EQ(held("coins"), 90);
    EXPECT_EQ(UserEventProgressVO::of("basket").questDuration, 900'000);
    game.press("nextLevelButton");
    EXPECT_TRUE(game.waitToSee("boostCollectionImage", 5));
}

TEST(QuestBoost, is_offered_again_whenever_it_has_run_out) {
    Player game;
    game.toHub(17);
    Singleton::eventManager().activate(
        EventDef::from(parseJson(R"({"id": "basket", "type": "COE", "questBoostEnabled": true, "collection":
        {"questObject": {"quest_type": "Drink Collection", "target": "red", "forEvent": true, "boosterBonusType": "fixed",
                         "boosterBonusAmount": 5, "boosterBonusPrice": 30, "boosterBonusTimePurchase": 60000}}})")));
    game.wait(2);
    NamedPopups::queue("CollectionPurchaseBoostPopup", {.eventId = "basket"});
    for (const int left : {60, 30, 0}) {
        game.press("CollectionPurchaseBoostPopup/coinsButton");
        game.wait(20);
        EXPECT_EQ(held("coins"), left);
        EXPECT_FALSE(game.shows("CollectionPurchaseBoostPopup"));
        EXPECT_TRUE(game.waitToSee("CollectionPurchaseBoostPopup", 60));
    }
}

// ---- the wheel ----

// The amount on the slice under the pointer, read off the screen.
std::string underThePointer(Player& game) {
    std::string label;
    float highest = 1e9;
    for (int slot = 1; slot <= PrizeWheel::SLICES; ++slot) {
        const std::string name = "reward" + std::to_string(slot);
        const float y = game.find(name)->globalBounds().center().y;
        if (y < highest) std::tie(highest, label) = std::pair(y, game.textOf(name + "TF"));
    }
    return label;
}

TEST(WheelRoad, it_opens_itself_each_day_stops_on_what_it_pays_and_takes_its_badge_along) {
    Player game;
    game.toHub(9);
    for (const auto& [row, coins] : {std::pair("loot_4", 50), {"loot_2", 20}}) {
        game.runtime().time().advance(DAY);
        Singleton::user().setDailyBonusLastReward(Singleton::user().dailyBonusLastReward() + 1);
        Singleton::user().setDailyBonusRewardKey(row);
        game.wait(2);
        game.restart();
        game.pressPlay();
        const int before = held("coins");
        test::Recorder ear(CRM_DISPATCHER, DAILY_WHEEL_CLAIMED);
        game.press("DailyWheelPopup/spinButton");
        game.press(rt::Key::Back);
        game.wait(PrizeWheel::SPIN_SECONDS);
        EXPECT_EQ(underThePointer(game), "x" + std::to_string(coins));
        takeThePrize(game);
        game.wait(2);
        EXPECT_EQ(held("coins"), before + coins);
        EXPECT_THAT(ear.heard, ElementsAre("crm_dispatcher", "dailyWheelClaimed"));
        EXPECT_FALSE(game.shows("DailyWheelPopup") || game.shows("DailyWheelBadge"));
    }
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST(WheelRoad, it_pays_what_it_shows_although_the_server_changes_its_prizes) {
    struct Case {
        const char* rows;
        bool whileItTurns;
        int prize;
    };
    constexpr const char *DEARER = R"({"loot_4": {"quantity": 70}})", *REPLACED = R"({"loot_4": "__del",
        "loot_8": {"reward_type": "coins", "quantity": 33, "weight": 1000000}})";
    for (const auto& [rows, whileItTurns, prize] :
         {Case{DEARER, false, 70}, {DEARER, true, 50}, {REPLACED, false, 33}}) {
        Player game;
        game.toHub(9);
        test::makeTheWheelDue();
        Singleton::user().setDailyBonusLastReward(1);  // makes the player's copy of the record the later one
        Singleton::user().setDailyBonusRewardKey("loot_4");
        game.open<DailyWheelPopup>(Singleton::dailyBonusManager());
        const int before = held("coins");
        if (whileItTurns) game.press("spinButton");
        const Value change = Value::object().set({"definitions", "wheel", "loot"}, parseJson(rows));
        game.server().command("config LootConfig " + rt::toJson(change));
        Singleton::gs().update();
        game.wait(0.5);
        EXPECT_TRUE(game.showsText("x" + std::to_string(prize)));
        if (!whileItTurns) game.press("spinButton");
        game.wait(PrizeWheel::SPIN_SECONDS - 0.5 * whileItTurns);
        EXPECT_EQ(underThePointer(game), "x" + std::to_string(prize));
        takeThePrize(game);
        EXPECT_EQ(held("coins"), before + prize);
    }
}

TEST(WheelRoad, a_video_gives_one_more_spin_and_a_wheel_that_comes_late_none) {
    Player game;
    game.toHub(9);
    test::offerVideos("DailyBonus");
    test::makeTheWheelDue();
    test::Recorder ear(CRM_DISPATCHER, DAILY_WHEEL_CLAIMED);
    for (int twice = 0; twice < 2; ++twice) game.open<DailyWheelPopup>(Singleton::dailyBonusManager());
    game.press("spinButton");
    takeThePrize(game);
    EXPECT_TRUE(game.shows("button_close") && game.showsText("Spin again?"));
    game.press("spinButton");
    game.wait(1);
    takeThePrize(game);
    game.wait(2);
    EXPECT_THAT(ear.heard, ElementsAre("crm_dispatcher", "dailyWheelClaimed", "dailyWheelClaimed"));
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp() || Singleton::dailyBonusManager().isDue());
}

TEST(WheelRoad, one_more_spin_is_not_refused_by_the_key_that_closed_the_prize) {
    Player game;
    game.toHub(9);
    test::offerVideos("DailyBonus");
    test::makeTheWheelDue();
    game.open<DailyWheelPopup>(Singleton::dailyBonusManager());
    game.press("spinButton");
    ASSERT_TRUE(game.waitToSee("RewardPopup"));
    game.wait(1);
    for (const bool stillOffers : {true, true, true, false}) {
        game.press(rt::Key::Back);
        game.wait(0.35);
        EXPECT_EQ(game.shows("DailyWheelPopup/spinButton"), stillOffers);
    }
}

// ---- the calendar ----

struct CalendarRoad : testing::Test {
    CalendarRoad() { game.toHub(9); }
    static DailyLoginManager& calendar() { return Singleton::dailyLoginManager(); }

    void visitAfter(double days) {
        game.runtime().time().advance(days * DAY + 1);
        Singleton::serverTimeManager().pollServerTime();
        game.wait(2);
        game.command("dailyLogin");
    }

    Player game{{.documents = {{"FeaturesConfig", parseJson(R"({"dailyLogin":
        {"enabled": true, "strategy": 1, "minTimeAward": 86400000, "amountForLost": 30}})")}}}};
};

TEST_F(CalendarRoad, a_missed_day_is_bought_back_or_the_week_begins_again) {
    visitAfter(0);
    takeThePrize(game);
    visitAfter(0);
    EXPECT_THAT((std::array{held("coins"), calendar().currentDay}), ElementsAre(100, 2));

    visitAfter(2);
    game.press("purchaseButton");
    takeThePrize(game);
    EXPECT_THAT((std::array{held("coins"), calendar().currentDay}), ElementsAre(80, 3));

    visitAfter(2);
    game.press("skipButton");
    EXPECT_THAT((std::array{held("coins"), calendar().currentDay}), ElementsAre(80, 1));
    EXPECT_EQ(calendar().lastTimeRewardClaimed, 0);
}

TEST_F(CalendarRoad, a_short_purse_claims_nothing_and_a_video_claims_for_nothing) {
    calendar().currentDay = 2;
    ASSERT_TRUE(Singleton::user().spendCurrency(70, "coins"));
    visitAfter(0);
    test::Recorder ear(STORE_POPUP_OPEN);
    game.press("purchaseButton");
    game.wait(1);
    EXPECT_EQ(ear.heard.size(), 1u);
    EXPECT_THAT((std::array{held("coins"), calendar().currentDay}), ElementsAre(20, 2));
    bus().send(FORCE_CLOSE_POPUPS);

    test::offerVideos("QuestRewardBoost", R"({"chance": {"chance": 1}})");
    visitAfter(0);
    EXPECT_FALSE(game.shows("adButton")) << "the first throw holds until a streak is kept";
    bus().send(FORCE_CLOSE_POPUPS);
    Singleton::localPersist().edit(
        [](LocalData& data) { data.adChances.set("DailyLoginMissADayPopup", true); });
    visitAfter(0);
    game.press("adButton");
    takeThePrize(game);
    EXPECT_THAT((std::array{held("coins"), calendar().currentDay}), ElementsAre(30, 3));
    EXPECT_FALSE(Singleton::localPersist().localData().adChances.has("DailyLoginMissADayPopup"));
}

TEST_F(CalendarRoad, a_day_of_the_wheel_lasts_until_it_is_spun_and_is_bought_back_only_once) {
    calendar().currentDay = 6;
    visitAfter(0);
    game.press("purchaseButton");
    ASSERT_TRUE(game.waitFor("SpinWheelPopup/spinButton"));
    game.restart();
    game.toHub(9);
    EXPECT_THAT((std::array{held("coins"), calendar().currentDay}), ElementsAre(60, 6));

    visitAfter(0);
    game.press("SpinWheelPopup/spinButton");
    EXPECT_EQ(calendar().currentDay, 7);
    takeThePrize(game);
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
}

}  // namespace
