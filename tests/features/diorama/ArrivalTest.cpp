#include "AtHome.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/diorama/tutorial/InfoPopupWithOkButton.h"
#include "features/events/EventManager.h"
#include "features/hub/badges/IBadge.h"
#include "features/promotions/DeepLink.h"
#include "features/rewards/RewardDef.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/store/platform/StoreWrapper.h"
#include "features/tutorial/DioramaTutorialStep.h"
#include "runtime/text/TextField.h"
#include "runtime/touch/Input.h"
#include "services/assets/AssetManager.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/device/HostMachine.h"
#include "services/device/phone/Phone.h"
#include "services/player/LifeManager.h"
#include "support/Campaign.h"
#include "support/CascadeSale.h"
#include "support/Quests.h"
#include "support/Race.h"
#include "support/Tutorials.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using namespace test::diorama;
using test::Player;

std::size_t stickersOwned() {
    return DioramaRecord::get("stickers").size();
}

void waitForOrlo(Player& game) {
    ASSERT_TRUE(game.waitUntil([] {
        const auto* step = dynamic_cast<DioramaTutorialStep*>(FLPopUpManager::getCurrentPopUp());
        return step && step->ready();
    })) << game.tree();
}

void listenToOrlo(Player& game, int pages) {
    for (int page = 0; page < pages; ++page) {
        waitForOrlo(game);
        game.tap(rt::Point{320, 320});
    }
}

// Closes each popup that opens, until home has stayed quiet for a while. Returns their names.
std::vector<std::string> settle(Player& game) {
    std::vector<std::string> closed;
    for (int turn = 0, quiet = 0; turn < 200 && quiet < 12; ++turn, game.wait(0.5)) {
        BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
        quiet = popup ? 0 : quiet + 1;
        if (!popup || popup->state() != BaseUIBuilderPopup::State::Open) continue;
        closed.emplace_back(popup->getPopupName().text());
        popup->onExit();
    }
    EXPECT_TRUE(game.waitFor("nextLevelButton", 0)) << game.tree();
    EXPECT_FALSE(game.runtime().input().locked());
    return closed;
}

constexpr const char* LINK = "hollowmere://Hollowmere?action=openEvent&event=TVT";

void followLinkFromTheBackground(Player& game) {
    game.runtime().enterBackground();
    game.runtime().enterForeground();
    Player::phone().openUrl(LINK);
}

std::vector<std::string> badgesOf(Player& game) {
    std::vector<std::string> badges;
    test::walk(game.stage(), [&badges](rt::DisplayObject& object, int) {
        if (const auto* badge = dynamic_cast<IBadge*>(&object))
            badges.push_back(std::string(badge->getId()) +
                             (object.globalBounds().x < 320 ? " left" : " right"));
    });
    return badges;
}

// The race, the wheel, the heist and the hearts that have run out all have a popup to show.
TEST(Arrival, opens_two_popups_by_itself_and_one_more_in_the_morning) {
    using testing::ElementsAre;
    Player game({.documents = {{"RaceEventLiveConfig", rt::parseJson(R"({"instances": [
        {"id": 1, "startTime": 1, "endTime": 1900000000000, "minLevel": 1, "amountOfLevels": 15}]})")}}});
    const auto comeHomeAtLevel = [&game](int level) {
        game.toHub(level);
        test::makeTheWheelDue();
        Singleton::lifeManager().setNumLife(0);
        return settle(game);
    };
    EXPECT_THAT(comeHomeAtLevel(60),
                ElementsAre("race_event_intro_popup", "HeistHelpPopup", "HeistIntroPopup"));
    EXPECT_THAT(comeHomeAtLevel(60), ElementsAre("DailyWheelPopup", "OutOfLivesPopUp"));

    // The race's introduction opens after every start until the player confirms it. Prizes are shown, too.
    UnseenPrizes::add({"a prize", "success_title", "", {rewardNamed("coins", 5)}});
    game.restart();
    game.toHub(60);
    EXPECT_THAT(settle(game), ElementsAre("race_event_intro_popup", "FakeClaimPopup"));
    RaceEventPersistence::getInstance().setIntroSeen(true);
    EXPECT_THAT(comeHomeAtLevel(60), ElementsAre("RaceEventStartRacePopup", "DailyWheelPopup"));
    EXPECT_THAT(comeHomeAtLevel(23), testing::SizeIs(1));
}

TEST(Arrival, a_new_player_is_led_to_the_first_sticker_and_into_level_2) {
    Player game({.homeTutorial = true});
    game.pressPlay();
    game.winAndSee();
    game.press("PostGameRevampPopup/buttonMap");

    listenToOrlo(game, 3);
    game.wait(2);
    waitForOrlo(game);
    game.tap(rt::Point{320, 320});
    game.press(rt::Key::Back);
    game.press("_claimButton_highlighted");
    game.press("DioramaStickerRewardPopup/claimButton");
    listenToOrlo(game, 3);
    EXPECT_EQ(stars(), 0);
    EXPECT_TRUE(game.shows("di_pier_parasol"));
    EXPECT_TRUE(game.shows("collectingButton"));
    EXPECT_FALSE(game.shows("claimButton"));

    ASSERT_TRUE(game.waitFor("okButton"));
    game.press(rt::Key::Back);
    waitForOrlo(game);
    game.restart();
    game.pressPlay();
    waitForOrlo(game);  // Orlo comes again, but only to point at the button
    game.press("nextLevelButton");
    game.press("PregameRevampPopup/button_next");
    game.waitForTheBoard();
    EXPECT_EQ(game.textOf("levelText"), "Level 2");
    EXPECT_EQ(DioramaRecord::get("currentTutorialStep").toString(), "tutorialNpP1S8");
}

TEST(Arrival, the_first_stars_are_no_news_once_they_are_spent) {
    Player game({.homeTutorial = true});
    game.pressPlay();
    game.win();
    game.restart();  // during the celebration
    game.pressPlay();
    listenToOrlo(game, 3);
    game.press("_claimButton_highlighted");
    EXPECT_TRUE(game.waitFor("DioramaStickerRewardPopup/claimButton"));
    EXPECT_THAT(UnseenPrizes::all(), testing::IsEmpty());
}

TEST(Arrival, a_player_with_stickers_is_told_what_has_changed) {
    Player game({.homeTutorial = true});
    game.toTitle();
    progressTo(1, 2, 3);
    game.toHub(9);
    listenToOrlo(game, 7);
    game.press("okButton");
    waitForOrlo(game);
    game.press("_claimButton_highlighted");
    game.press("DioramaStickerRewardPopup/claimButton");
    settle(game);
    EXPECT_EQ(stickersOwned(), 3u);
    EXPECT_EQ(DioramaRecord::get("userType").toString(), "migrated");
}

TEST(Arrival, orlo_celebrates_the_first_scene_before_it_leaves) {
    Player game({.homeTutorial = true});
    game.toTitle();
    DioramaTutorialPersistence::getInstance().setUserType("new");
    DioramaTutorialPersistence::getInstance().setTutorialStep("tutorialNpP1S8");
    progressTo(1, 10);
    game.toHub(5);
    listenToOrlo(game, 3);
    EXPECT_EQ(DioramaRecord::get("currentDiorama").toInt(), 1);
    settle(game);
    EXPECT_EQ(DioramaRecord::get("currentDiorama").toInt(), 2);
    EXPECT_EQ(DioramaRecord::get("userType").toString(), "migrated");
}

TEST(Arrival, a_tutorial_that_is_closed_by_force_gives_the_button_back) {
    Player game({.homeTutorial = true});
    game.toTitle();
    setStars(3);
    game.toHub();
    listenToOrlo(game, 3);
    ASSERT_TRUE(game.waitFor("_claimButton_highlighted"));
    settle(game);
    game.press("claimButton");
    EXPECT_TRUE(game.waitToSee("DioramaStickerRewardPopup", 2));
}

TEST(Arrival, the_stars_of_a_win_are_counted_as_they_land) {
    Player game;
    arriveAt(game, 2, 0, 5);
    Singleton::user().showWinAnimation = true;
    Singleton::user().lastLevelEarnedStars = 3;
    test::Recorder ear(STAR_ANIMATION_COMPLETE, DIORAMA_SCREEN_FLOW_ENDED);
    comeHomeAgain(game);
    game.wait(3);
    EXPECT_EQ(game.textOf("amountText"), "2 / 6");
    EXPECT_FALSE(game.waitFor("nextLevelButton", 0));
    game.wait(1.3);
    EXPECT_EQ(game.textOf("amountText"), "5 / 6");
    settle(game);
    EXPECT_THAT(ear.heard, testing::ElementsAre("starAnimationComplete", "starAnimationComplete",
                                                "starAnimationComplete", "dioramaScreenFlowEnded"));
}

TEST(Arrival, a_tap_while_the_stars_fly_counts_when_they_have_landed_if_it_is_fresh_and_nothing_came_up) {
    const auto nothing = [](Player&) {};
    const struct {
        double tappedAt;
        std::function<void(Player&)> then;
        bool counts = false;
    } cases[] = {{3, nothing, true},
                 {1.3, nothing},  // too early: home forgets a tap after 4 seconds
                 {3, [](Player& game) { game.open<GenericPopup>("", "")->onExit(); }},
                 {3, [](Player&) { test::beginTutorial(); }}};
    for (const auto& arrival : cases) {
        SCOPED_TRACE(&arrival - cases);
        Player game;
        arriveAt(game, 2, 0, 5);
        Singleton::user().showWinAnimation = true;
        Singleton::user().lastLevelEarnedStars = 3;
        comeHomeAgain(game);
        game.wait(arrival.tappedAt);
        game.tap(game.find("nextLevelButton")->globalBounds().center());
        arrival.then(game);
        game.wait(0.5);
        EXPECT_FALSE(game.shows("PregameRevampPopup"));
        EXPECT_EQ(game.waitToSee("PregameRevampPopup", 5), arrival.counts);
    }
}

TEST(Arrival, a_tap_while_the_badges_appear_is_not_lost_and_ends_the_wait) {
    Player game;
    arriveAt(game, 2, 0, 5);
    ASSERT_TRUE(game.waitUntil([&game] { return game.shows("QuestBadge"); }));
    game.tap("storeTab");
    EXPECT_TRUE(game.waitFor("bundle_tiny/purchaseButton", 2));
}

TEST(Arrival, the_tenth_sticker_completes_the_pier_and_the_orchard_opens) {
    Player game;
    arriveAt(game, 1, 9, 8);
    settle(game);
    DioramaChestPersistence::getInstance().setLastChestTier(2);
    game.press("claimButton");
    game.press("DioramaStickerRewardPopup/claimButton");
    ASSERT_TRUE(game.waitUntil([&game] { return game.showsText("Scene complete!"); }));
    EXPECT_EQ(Player::coins(), 90);
    settle(game);
    EXPECT_EQ(Player::coins(), 190);
    EXPECT_EQ(game.textOf("amountText"), "2 / 6");
    EXPECT_TRUE(game.shows("bibbo"));
    EXPECT_EQ(DioramaRecord::get("lastChestTier").toInt(), 1);
    EXPECT_FALSE(Singleton::assetManager().hasTexture("DI_BG_1"));
    EXPECT_FALSE(Singleton::assetManager().hasTexture("di_pier_kite"));
}

TEST(Arrival, the_last_scene_of_all_is_celebrated_too_and_stays) {
    Player game;
    arriveAt(game, 6, 9, 30);
    settle(game);
    game.press("claimButton");
    game.press("DioramaStickerRewardPopup/claimButton");
    EXPECT_TRUE(game.waitUntil([&game] { return game.showsText("Scene complete!"); }));
    EXPECT_THAT(settle(game), testing::Contains("TutorialStep")) << "the chest is explained";
    EXPECT_TRUE(game.shows("ChestProgressionButton"));
    EXPECT_TRUE(Singleton::assetManager().hasTexture("DI_BG_6"));
    game.press("ChestProgressionButton/collectingButton");
    EXPECT_TRUE(game.waitUntil([&game] { return game.showsText("your stars fill a chest"); }));
}

TEST(Arrival, after_the_last_scene_stars_open_the_chest) {
    Player game({.documents = {{"DioramaChestConfig", rt::parseJson(R"({"tier_1":
        {"tier": 1, "cost": 20, "rewards": [{"name": "coins", "amount": 30, "weight": 1}]}})")}}});
    arriveAt(game, 6, 10, 47);
    settle(game);
    const int coins = Player::coins();
    for (int chest = 0; chest < 2; ++chest) {
        game.press("ChestProgressionButton/claimButton");
        game.press("DioramaChestRewardPopup/claimButton");
        settle(game);
    }
    EXPECT_EQ(game.textOf("amountText"), "7 / 20");
    EXPECT_EQ(Player::coins(), coins + 60);
}

// The player claims the last sticker just before the arrival begins. Then something interrupts the arrival.
TEST(Arrival, no_interruption_takes_stars_without_a_sticker_or_pays_a_scene_twice) {
    const std::function<void(Player&)> interruptions[] = {[](Player& game) {
                                                              game.restart();
                                                              game.toHub(24);
                                                          },
                                                          [](Player& game) {
                                                              game.resize(1400, 800);
                                                              game.press(rt::Key::Back);
                                                          },
                                                          [](Player&) {
                                                              FLPopUpManager::clearQueue();
                                                              test::bus().send(FORCE_CLOSE_POPUPS);
                                                          },
                                                          followLinkFromTheBackground};
    for (std::size_t kind = 0; kind < std::size(interruptions); ++kind) {
        for (const double moment : {1.5, 2.6, 4.6, 7.0}) {
            SCOPED_TRACE(std::to_string(kind) + " at " + std::to_string(moment));
            Player game;
            game.toHub(5);
            progressTo(1, 9, 8);
            comeHomeAgain(game);
            game.press("claimButton");
            game.wait(std::min(moment, 2.0));
            if (moment > 2) game.tap("DioramaStickerRewardPopup/claimButton");
            game.wait(std::max(moment - 2, 0.0));
            interruptions[kind](game);
            settle(game);
            EXPECT_EQ(stickersOwned(), 10u);
            EXPECT_EQ(stars(), 2);
            EXPECT_EQ(Player::coins(), 190);
            EXPECT_EQ(DioramaRecord::get("currentDiorama").toInt(), 2);
        }
    }
}

// Kills the game after each of three steps: the last sticker is placed, the scene is complete, its prize is
// granted. A step is saved one frame later, so the kill comes once before that frame and once after it.
TEST(Arrival, a_kill_neither_loses_a_finished_scene_nor_pays_it_twice) {
    const std::function<bool()> steps[] = {[] { return stars() == 2; },
                                           [] { return !DioramaRecord::pendingRewards().empty(); },
                                           [] { return Player::coins() == 190; }};
    for (const auto& step : steps) {
        for (const bool isSaved : {false, true}) {
            SCOPED_TRACE(std::to_string(&step - steps) + (isSaved ? " is saved" : " is not saved"));
            Player game;
            game.toHub(24);
            progressTo(1, 9, 8);
            comeHomeAgain(game);
            game.press("claimButton");
            game.press("DioramaStickerRewardPopup/claimButton");
            ASSERT_TRUE(game.waitUntil(step));
            if (isSaved) game.runtime().step();
            game.kill();
            game.toHub(24);
            settle(game);
            EXPECT_EQ(stickersOwned(), 10u);
            EXPECT_EQ(stars(), 2);
            EXPECT_EQ(Player::coins(), 190);
            EXPECT_EQ(DioramaRecord::get("currentDiorama").toInt(), 2);
        }
    }
}

TEST(Arrival, the_link_that_opened_the_game_is_used_up) {
    Player game;
    game.launchOptions().url = LINK;
    game.restart();
    game.toHub(5);
    EXPECT_TRUE(DeepLinkCommand::getInstance().shouldProcess());
    settle(game);
    EXPECT_FALSE(DeepLinkCommand::getInstance().shouldProcess());
}

TEST(Arrival, a_link_from_the_background_is_followed_at_once_and_the_stars_still_land) {
    Player game;
    arriveAt(game, 2, 0, 5);
    Singleton::user().showWinAnimation = true;
    Singleton::user().lastLevelEarnedStars = 3;
    comeHomeAgain(game);
    game.wait(1.3);
    followLinkFromTheBackground(game);
    game.wait(0.1);
    EXPECT_TRUE(DeepLinkCommand::getInstance().getState().has("event"));
    EXPECT_FALSE(DeepLinkCommand::getInstance().shouldProcess());
    settle(game);
    EXPECT_EQ(game.textOf("amountText"), "5 / 6");
}

TEST(Arrival, a_race_shows_the_one_popup_that_is_due) {
    const struct {
        bool introSeen, roundActive;
        int levelsBeaten;
        std::string_view due;
        bool newTruck = false, areRivalsHome = false, isInExtraTime = false;
    } arrivals[] = {{false, false, 0, "race_event_intro_popup"},
                    {true, false, 0, "", false, false, true},
                    {true, false, 0, "RaceEventStartRacePopup"},
                    {true, false, 0, ""},  // only the first invitation is always shown
                    {true, true, 0, ""},
                    {true, true, 1, "", true},
                    {true, true, 1, "race_event_main_popoup"},
                    {true, true, 0, "race_event_main_popoup", false, true}};
    Player game({.documents = {{"RaceEventConfig", rt::parseJson(R"({"startPopupChance": 0})")}}});
    game.toHub(5);
    Singleton::eventManager().activate(EventDef::from(
        rt::parseJson(R"({"id": "run", "type": "WSE", "winstreak": {"goals": [{"amount": 1}]}})")));
    RaceEventPersistence& race = RaceEventPersistence::getInstance();
    for (const auto& arrival : arrivals) {
        settle(game);
        UserEventProgressVO::edit("run", [&](auto& wins) { wins.currentProgress = arrival.newTruck; });
        race.setIntroSeen(arrival.introSeen);
        arrival.roundActive ? test::beginARound() : race.clearRaceRoundInfo();
        race.setUserLevelsBeaten(arrival.levelsBeaten);
        if (arrival.areRivalsHome) race.setRaceRoundInfo({true, 1}, race.getRoundNumber());
        test::openTheRegatta(-3600, arrival.isInExtraTime ? -1 : 3600);
        comeHomeAgain(game);
        game.wait(3);
        for (const char* popup :
             {"race_event_intro_popup", "RaceEventStartRacePopup", "race_event_main_popoup"})
            EXPECT_EQ(game.shows(popup), popup == arrival.due) << popup;
    }
}

TEST(Arrival, who_plays_on_from_the_race_meets_the_day_s_wheel_before_the_level) {
    Player game;
    game.toHub(30);
    test::openTheRegatta();
    RaceEventPersistence::getInstance().setIntroSeen(true);
    test::beginARound();
    settle(game);
    for (const bool isDue : {false, true}) {
        RaceEventPersistence::getInstance().setUserLevelsBeaten(1 + isDue);
        comeHomeAgain(game);
        if (isDue) test::makeTheWheelDue();
        game.press("race_event_main_popoup/playButton");
        EXPECT_EQ(game.waitToSee("DailyWheelPopup", 3), isDue);
        if (isDue) FLPopUpManager::getCurrentPopUp()->closePopUp();
        EXPECT_TRUE(game.waitToSee("PregameRevampPopup", 3));
        settle(game);
    }
}

TEST(Arrival, a_cascade_of_offers_opens_itself_once_and_not_before_a_prize) {
    Player game;
    game.toHub(5);
    test::openTheFalls();
    UnseenPrizes::add(
        {"kite", "success_title", "", {RewardDef{.type = "currency", .name = "coins", .amount = 5}}});
    for (const char* popup : {"FakeClaimPopup", "CascadeSalesMainPopupHM", ""}) {
        comeHomeAgain(game);
        game.waitUntil(FLPopUpManager::getCurrentPopUp, 5);
        const BaseUIBuilderPopup* first = FLPopUpManager::getCurrentPopUp();
        EXPECT_STREQ(first ? first->getPopupName().text() : "", popup);
        settle(game);
    }
}

TEST(Arrival, the_first_badges_fill_both_columns_and_the_rest_wait_until_one_leaves) {
    Player game({.documents = {{"MainMapConfig", rt::parseJson(R"({"maxBadgesPerContainer": 1})")}}});
    game.toHub(5);
    test::startASale(60);
    test::openTheRegatta();
    test::openTheFalls();
    test::loadTheRegatta();
    test::loadTheFalls();
    settle(game);
    EXPECT_THAT(badgesOf(game), testing::ElementsAre("Sale left", "CascadeSales right"));
    game.wait(61);
    EXPECT_THAT(badgesOf(game), testing::Contains("RaceEvent left"));
}

TEST(Arrival, the_marker_on_the_pier_does_what_the_stars_above_do) {
    Player game;
    arriveAt(game, 1, 2, 2);
    game.press("spotButton");
    EXPECT_TRUE(game.waitToSee("InfoPopupWithOkButton"));
    game.press("InfoPopupWithOkButton/okButton");

    setStars(3);
    comeHomeAgain(game);
    settle(game);
    game.press("spotButton");
    game.press("DioramaStickerRewardPopup/claimButton");
    settle(game);
    EXPECT_EQ(stickersOwned(), 3u);
}

TEST(Arrival, a_badge_keeps_its_side_when_another_one_leaves) {
    Player game;
    game.toHub(20);
    test::startASale(600);
    settle(game);
    EXPECT_THAT(badgesOf(game), testing::ElementsAre("Sale left", "Quest right"));
    game.wait(601);
    comeHomeAgain(game);
    settle(game);
    EXPECT_THAT(badgesOf(game), testing::ElementsAre("Quest right"));
    game.restart();
    game.toHub(20);
    settle(game);
    EXPECT_THAT(badgesOf(game), testing::ElementsAre("Quest right"));
    test::startASale(600);
    comeHomeAgain(game);
    settle(game);
    EXPECT_THAT(badgesOf(game), testing::UnorderedElementsAre("Sale left", "Quest right"));
}

TEST(Arrival, it_waits_for_a_campaign_however_long_the_player_looks_at_it) {
    for (const char* features : {"{}", TIMED_FORM}) {
        Player game({.documents = {{"FeaturesConfig", rt::parseJson(features)}}});
        game.toHub(5);
        test::Recorder ear(START_SCROLLING_SCREEN, DIORAMA_SCREEN_FLOW_ENDED);
        test::showCampaign();
        game.wait(30);
        EXPECT_THAT(ear.heard, testing::IsEmpty()) << features;
        Singleton::crmManager().forceClose();
        settle(game);
        EXPECT_EQ(ear.count(DIORAMA_SCREEN_FLOW_ENDED.name), 1) << features;
    }
}

TEST(Arrival, a_purchase_that_was_left_unfinished_is_delivered_and_shown_before_the_link) {
    Player game;
    game.toHub(5);
    game.phone().willAnswer("payment", "later");
    StoreWrapper::store()->purchase("com.vantor.hollowmere.coins_1");
    game.wait(1);
    game.restart();
    game.runtime().time().advance(60);
    game.toHub(5);
    DeepLinkCommand::getInstance().init(LINK);
    game.wait(20);
    EXPECT_EQ(Player::coins(), 190);
    EXPECT_TRUE(DeepLinkCommand::getInstance().shouldProcess());
    settle(game);
    EXPECT_FALSE(DeepLinkCommand::getInstance().shouldProcess());
}

TEST(Arrival, a_lost_network_is_mentioned_once) {
    Player game;
    game.toHub(5);
    settle(game);
    Singleton::setNetworkAvailable(false);
    EXPECT_TRUE(game.waitToSee("NetworkUnavailablePopup", 1));
    settle(game);
    comeHomeAgain(game);
    EXPECT_FALSE(game.waitToSee("NetworkUnavailablePopup", 3));
}

TEST(Arrival, orlo_welcomes_a_new_player_after_the_word_that_there_is_no_network) {
    Player game({.homeTutorial = true});
    HostMachine::instance().setNetworkLink(false);
    game.pressPlay();
    game.winAndSee();
    game.press("PostGameRevampPopup/buttonMap");
    ASSERT_TRUE(game.waitToSee("NetworkUnavailablePopup"));
    game.wait(3);
    EXPECT_FALSE(game.shows("tapToContinue")) << game.tree();
    game.press("NetworkUnavailablePopup/okButton");
    waitForOrlo(game);
}

TEST(Arrival, a_tap_anywhere_in_a_wide_window_places_the_sticker) {
    Player game({.ground = {.windowSize = {1600, 800}}});
    arriveAt(game, 1, 0, 3);
    game.press("claimButton");
    game.wait(1);
    game.tap(rt::Point{20, 20});
    game.wait(1);
    EXPECT_EQ(stars(), 0);
}

TEST(Arrival, a_developer_jumps_to_the_last_scene) {
    Player game({.launch = {.language = "en-US", .developer = true}});
    game.toHub(5);
    settle(game);
    game.press("devToolMenu");
    for (const std::string label : {"Go to last diorama", "Close"}) {
        std::optional<rt::Point> place;
        test::walk(game.stage(), [&](rt::DisplayObject& object, int) {
            const auto* text = dynamic_cast<rt::TextField*>(&object);
            if (text && text->text() == label) place = text->globalBounds().center();
        });
        ASSERT_TRUE(place) << label;
        game.tap(*place);
    }
    EXPECT_TRUE(game.waitToSee("DioramaNewContentPopup", 10));
    game.press(rt::Key::Back);
    settle(game);
    EXPECT_EQ(game.textOf("amountText"), "0 / 13");
    EXPECT_EQ(DioramaRecord::get("latestDiorama").toInt(), 6);
}

TEST(Arrival, a_scene_without_its_pictures_offers_the_chest_and_is_not_completed) {
    Player game(
        {.documents = {{"StickersConfig", rt::parseJson(R"({"stickers": {"di_pier_kite": "lost"}})")}}});
    game.toHub(5);
    progressTo(1, 10, 7);
    DioramaTutorialPersistence::getInstance().setDLCTutorialSeen(false);
    comeHomeAgain(game);
    listenToOrlo(game, 1);
    settle(game);
    EXPECT_EQ(game.textOf("amountText"), "7 / 20");
    EXPECT_FALSE(game.shows("di_pier_parasol"));
    EXPECT_EQ(Player::coins(), 90);
    comeHomeAgain(game);
    EXPECT_FALSE(game.waitToSee("TutorialStep", 8));
}

test::GameOptions timedForm(bool introduction = false) {
    return {.documents = {{"FeaturesConfig", rt::parseJson(TIMED_FORM)}}, .homeTutorial = introduction};
}

TEST(TimedArrival, stars_buy_a_pack_and_its_last_sticker_brings_the_next_scene) {
    Player game(timedForm());
    game.toTitle();
    DioramaManager& manager = Singleton::dioramaManager();
    std::vector<std::string> stickers = manager.currentDiorama()->stickers;
    stickers.pop_back();
    manager.unlockStickers(stickers);
    manager.setCurrentDioramaId(1);
    Singleton::user().addCurrency(5, "stars", User::Source::Earned);
    game.toHub(5);

    game.press("packButton");
    game.wait(2);
    EXPECT_EQ(stars(), 1);
    game.press("packButton");
    ASSERT_TRUE(game.waitUntil([&game] { return game.showsText("Scene complete!"); }));
    EXPECT_TRUE(game.shows("di_pier_balloon"));
    settle(game);
    EXPECT_EQ(manager.currentDioramaId(), 2);
    EXPECT_EQ(Player::coins(), 190);
    EXPECT_EQ(game.textOf("amountText"), "1/6");
    EXPECT_FALSE(Singleton::assetManager().hasTexture("DI_BG_1"));
}

TEST(TimedArrival, a_pack_that_was_never_opened_comes_back_and_is_not_bought_again) {
    Player game(timedForm());
    game.toTitle();
    Singleton::user().addCurrency(9, "stars", User::Source::Earned);
    game.toHub(5);
    ASSERT_TRUE(game.waitFor("packButton"));
    game.wait(3);
    game.restart();
    game.toHub(5);
    ASSERT_TRUE(game.waitFor("packButton"));
    EXPECT_EQ(stars(), 5);
    settle(game);
    EXPECT_TRUE(game.shows("di_pier_parasol"));
    EXPECT_THAT(DioramaRecord::pendingRewards(), testing::IsEmpty());
}

TEST(TimedArrival, no_scene_is_skipped_when_the_next_one_s_stickers_were_won_ahead) {
    Player game(timedForm());
    game.toTitle();
    DioramaManager& manager = Singleton::dioramaManager();
    for (const int id : {1, 2}) manager.unlockStickers(manager.getDioramaById(id)->stickers);
    game.toHub(5);
    settle(game);
    EXPECT_EQ(manager.currentDioramaId(), 2);
    comeHomeAgain(game);
    settle(game);
    EXPECT_EQ(manager.currentDioramaId(), 3);
    EXPECT_GE(Player::coins(), 290);
}

TEST(TimedArrival, a_scene_whose_time_is_up_makes_way) {
    Player game(timedForm());
    game.toTitle();
    DioramaManager& manager = Singleton::dioramaManager();
    manager.setCurrentDioramaId(4);
    manager.currentDiorama()->startTimer();
    manager.currentDiorama()->changeActiveTime(15'000);
    game.toHub(5);
    settle(game);
    EXPECT_EQ(manager.currentDioramaId(), 4);
    game.wait(15);
    settle(game);
    EXPECT_EQ(manager.currentDioramaId(), 5);
    EXPECT_GT(manager.currentDiorama()->startTime, 0);
    EXPECT_EQ(Player::coins(), 90);
}

TEST(TimedArrival, the_tour_ends_at_the_level_s_button) {
    Player game(timedForm(true));
    game.toHub(5);
    for (int page = 0; page < 11; ++page) game.press("buttonNext");
    game.press("nextLevelButton");
    EXPECT_TRUE(game.waitFor("PregameRevampPopup/button_next"));
    EXPECT_TRUE(Singleton::user().dioramaTutorialShown());
    EXPECT_TRUE(game.shows("bottomHudAlbum"));
}

}  // namespace
