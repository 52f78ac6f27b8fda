// Covers CliffhangerBars and NarrativeVignettesElement.
#include "Theatre.h"
#include "features/events/SampleEvents.h"
#include "features/quests/GenericQuestManager.h"
#include "features/store/StoreManager.h"
#include "features/story/Vignettes.h"
#include "features/story/vignettes/StoryActor.h"
#include "features/story/vignettes/VignetteCharacter.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/texts/TextManager.h"
#include "support/Gallery.h"
#include "support/Kills.h"
#include "support/Services.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using namespace test;
using rt::parseJson;
using testing::ElementsAre, testing::IsEmpty;

constexpr int END = 99;
constexpr const char* COVER = "NarrativeSeasonCoverElement";

bool says(Game& game, const char* key) {
    return game.showsText(Singleton::textManager().getText(key));
}

void closeRewardPopups(Game& game) {
    for (int most = 12; most > 0 && game.waitUntil(FLPopUpManager::getCurrentPopUp, 1); --most) {
        game.wait(1);
        game.press(rt::Key::Back);
        turnPage(game);
    }
}

struct Theatre : testing::Test {
    Theatre() { goToTheStoryPage(game); }
    void payForThePart() {
        game.press("nextPaidPart/ctaButton");
        game.wait(1);
    }
    Player game;
};

TEST_F(Theatre, opens_with_its_card_and_each_tap_brings_a_line) {
    game.press("NarrativeSeasonCoverElement/playButton");
    game.wait(3);
    turnPage(game, THE_INTRO - 2.5);  // too early: ignored
    EXPECT_EQ(game.textOf("episodeNameText"), "Mud at the Mooring");
    turnPage(game, 0.1);
    turnPage(game);
    EXPECT_TRUE(says(game, "s1_ep1_sc1_line1"));
    EXPECT_EQ(game.textOf("displayEpisodeText1"), "S01 E01");
    EXPECT_EQ(game.the<VignetteCharacter>("vignette_orlo").actor->display()->lastStateName(),
              rt::Name("wave_talk"));
    turnPage(game);
    EXPECT_TRUE(says(game, "s1_ep1_sc1_line2") && !says(game, "s1_ep1_sc1_line1"));

    bus().send(CHANGE_CURRENT_SCREEN, "store");
    game.wait(1);
    game.tap(rt::Point{4, 500});
    EXPECT_EQ(season(1).position().part, 1);
}

TEST_F(Theatre, a_paid_part_waits_for_pearls_sells_the_missing_ones_and_is_paid_for_once) {
    const auto quest =
        rt::make<Quest>(QuestVO{.id = "parts", .quest_type = "Narrative", .target = "cta", .quantity = 5});
    Singleton::questManager().addExternalQuest(quest, GenericQuestManager::Restore::No);
    give(1, "pearls");
    watchFrom(game, {0, 0, 3});
    turnPage(game);
    turnPage(game);
    EXPECT_EQ(game.textOf("ctaText"), "Ring for Solomir");
    payForThePart();
    EXPECT_EQ(season(1).position().part, 3);
    EXPECT_EQ(game.textOf("NarrativeNotEnoughPearlsPopup/coinsText"), "20");
    game.press("buyButton");
    game.wait(1);
    EXPECT_EQ(balanceOf("coins"), 70);

    give(3, "pearls");
    const rt::Point button = game.find("nextPaidPart")->globalBounds().center();
    game.tap(button);
    game.tap(button);
    game.wait(1.5);
    EXPECT_TRUE(says(game, "s1_ep1_sc1_line5"));
    EXPECT_EQ(balanceOf("pearls"), 3);
    EXPECT_EQ(quest->simpleProgressText(), "1/5");
}

TEST_F(Theatre, a_free_line_is_kept_when_the_window_is_minimised) {
    watchFrom(game, {0, 0, 1});
    turnPage(game);
    game.runtime().enterBackground();
    game.runtime().step(1);
    game.restart();
    game.toHub(14);
    EXPECT_EQ(season(1).position().part, 2);
}

TEST_F(Theatre, whoever_is_short_of_pearls_is_sent_to_the_next_level) {
    watchFrom(game, {0, 0, 3});
    turnPage(game);
    payForThePart();
    game.press("NarrativeNotEnoughPearlsPopup/nextButton");
    game.press("PregameRevampPopup/button_next");
    game.waitForTheBoard();
    EXPECT_TRUE(game.showsText("Level 14"));
}

TEST_F(Theatre, after_the_last_level_pearls_are_to_be_had_at_the_party) {
    finishTheMap();
    runEvent("party", R"({"defaultConfigId": "lantern"})");
    bus().send(NOT_ENOUGH_PEARLS, 3);
    game.press("NarrativeNotEnoughPearlsPopup/nextButton");
    game.wait(2);
    EXPECT_TRUE(game.shows("EocIntroPopup") && !game.shows("PregameRevampPopup"));
}

TEST(TheatreKilled, a_part_is_paid_for_and_reached_together) {
    Kills kills;
    {
        Game game;
        goToTheStoryPage(game);
        give(3, "pearls");
        watchFrom(game, {0, 0, 3});
        turnPage(game, 2);
        kills.during(game, [&] { game.tap("nextPaidPart/ctaButton"); });
    }
    int part = 0;
    for (const TempFolder& save : kills.saves) {
        Services after({.storageFolder = save.path()});
        part = season(1).position().part;
        EXPECT_EQ(balanceOf("pearls"), part == 4 ? 0 : 3);
    }
    EXPECT_EQ(part, 4);
}

TEST(TheatreKilled, an_episode_pays_once) {
    Kills kills;
    {
        Game game;
        goToTheStoryPage(game);
        watchFrom(game, {0, END, END});
        turnPage(game, 2);
        kills.during(game, [&] { game.tap("claimButton"); });
    }
    for (const TempFolder& save : kills.saves) {
        Services after({.storageFolder = save.path()});
        season(1).moveTo({0, END, END});
        Singleton::narrativeManager().awardEpisodeRewards(season(1));
        EXPECT_EQ(balanceOf("coins"), 100);
    }
}

TEST_F(Theatre, an_episode_ends_with_its_prize_also_by_the_back_key_and_the_next_one_begins) {
    watchFrom(game, {0, END, END});
    EXPECT_TRUE(says(game, "s1_ep1_sc2_line9"));
    turnPage(game);
    EXPECT_TRUE(game.shows("NarrativeCompleteRewardsPopup"));
    game.press(rt::Key::Back);
    EXPECT_EQ(balanceOf("coins"), 100);
    closeRewardPopups(game);
    game.wait(6);
    EXPECT_EQ(season(1).position().episode, 1);
    EXPECT_FALSE(game.shows("transitionOverlay"));
    EXPECT_EQ(balanceOf("coins"), 100);
}

TEST_F(Theatre, resumes_at_the_same_line_unless_it_was_left_by_its_own_way_out) {
    watchFrom(game, {0, 0, 1});
    turnPage(game);
    game.toHub(14);
    game.wait(THE_INTRO + 1);
    bus().send(CHANGE_CURRENT_SCREEN, "narrative");
    game.wait(1);
    EXPECT_TRUE(says(game, "s1_ep1_sc1_line3"));

    game.press(rt::Key::Back);
    game.wait(1);
    EXPECT_TRUE(!game.shows(THE_PLAYER) && game.waitFor("season_1/seasonButton", 0));
    game.toHub(14);
    game.wait(1);
    EXPECT_FALSE(game.stage().find(THE_PLAYER));
    game.restart();
    game.toHub(14);
    EXPECT_EQ(season(1).position().part, 2);
}

TEST_F(Theatre, the_last_prize_opens_the_next_season_and_an_unreleased_episode_says_so) {
    EXPECT_FALSE(game.waitFor("season_2/seasonButton", 0));
    watchFrom(game, {END, END, END});
    turnPage(game);
    closeRewardPopups(game);
    EXPECT_FALSE(game.shows(THE_PLAYER) || game.waitFor("season_1/seasonButton", 0));

    season(2).episodes.front().enabled = false;
    game.press("season_2/seasonButton");
    game.press("NarrativeEpisodeLockedPopup/okBtn");
    game.wait(1);
    season(2).episodes.front().enabled = true;
    game.press("season_2/seasonButton");
    game.wait(1);
    EXPECT_EQ(game.textOf(std::string(COVER) + "/title"), "The Lighthouse Light");

    bus().send(NARRATIVE_SEASON_SCREEN_CHANGE_TAB, "special");
    bus().send(CHANGE_CURRENT_SCREEN, "diorama");
    game.wait(1);
    EXPECT_FALSE(game.stage().find(COVER));
    EXPECT_TRUE(game.waitFor("nextLevelButton", 0));
}

TEST_F(Theatre, every_line_fits_its_balloon_without_shrinking_much) {
    watchFrom(game, {0, 0, 2});
    auto& balloon = game.the<rt::TextField>("leftText");
    int lines = 0;
    for (const std::string& key : Singleton::textManager().getKeys()) {
        if (!key.starts_with('s') || key.find("_line") == key.npos || key.find("_ep") == key.npos) continue;
        balloon.setText(Singleton::textManager().getText(key));
        EXPECT_TRUE(!balloon.overflows() && balloon.shownSize() >= 24) << key;
        ++lines;
    }
    EXPECT_GT(lines, 200);
}

TEST(StoryTab, counts_the_pearls_of_a_won_level_until_the_page_is_seen) {
    Player game;
    game.toTitle();
    setStorySettings(R"({"minLevel": 2})");
    game.toHub(2);
    game.enterFromTheHub();
    game.winAndGoHome();
    game.wait(8);
    EXPECT_EQ(balanceOf("pearls"), 3);
    EXPECT_EQ(game.textOf("narrativeTab/pearlText"), "3");
    give(7, "pearls");
    EXPECT_EQ(game.textOf("narrativeTab/pearlText"), "+9");
    bus().send(CHANGE_CURRENT_SCREEN, "narrative");
    game.wait(1);
    EXPECT_FALSE(game.shows("narrativeTab/pearlText"));
}

TEST(StoryTab, calls_nobody_who_has_seen_every_season) {
    Player game;
    game.toHub(40);
    give(7, "pearls");
    EXPECT_TRUE(game.shows("narrativeTab/pearlText"));
    for (const SeasonRef& season : Singleton::narrativeManager().getActiveSeasons()) {
        season->moveTo({99, 99, 99});
        Singleton::narrativeManager().awardEpisodeRewards(*season);
    }
    Singleton::narrativeManager().save();
    game.restart();
    game.toHub(40);
    give(7, "pearls");
    EXPECT_FALSE(game.shows("narrativeTab/pearlText"));
}

TEST(StoryTutorial, leads_into_the_first_season_and_brings_the_first_pearls_once) {
    Player game({.tutorials = true});
    game.toHub(13);
    ASSERT_TRUE(game.waitUntil([&] { return says(game, "tutorial_story_tab"); }));
    game.press("narrativeTab/button");
    ASSERT_TRUE(game.waitUntil([&] { return says(game, "tutorial_story_watch"); }));
    watch(game);
    EXPECT_EQ(game.textOf("pearlsText"), "6");
    turnPage(game);
    EXPECT_TRUE(says(game, "s1_ep1_sc1_line1"));

    game.toHub(13);
    game.wait(3);
    EXPECT_FALSE(game.shows("NarrativeNewContentPopup"));  // the player has just seen the story page
    EXPECT_FALSE(says(game, "tutorial_story_tab") || Singleton::narrativeManager().hasNewContent());
}

TEST(StoryTutorial, keeps_pointing_at_the_tab_until_home_can_turn_the_page) {
    Player game({.tutorials = true});
    game.toHub(13);
    ASSERT_TRUE(game.waitUntil([&] { return says(game, "tutorial_story_tab"); }));
    bus().send(SCREEN_BLOCK);
    game.press("narrativeTab/button");
    game.wait(1);
    EXPECT_TRUE(says(game, "tutorial_story_tab"));
    bus().send(SCREEN_UNBLOCK);
    game.press("narrativeTab/button");
    ASSERT_TRUE(game.waitUntil([&] { return says(game, "tutorial_story_watch"); }));
    EXPECT_THAT(game.complaints(), IsEmpty());
}

// ---- the seasonal story ----

TEST(SpecialOnTheCalendar, comes_with_the_servers_window_and_its_tokens_lie_on_the_board) {
    constexpr rt::Milliseconds DAY_NINE = 1'704'800'000'000, FORTNIGHT = 14 * 86'400'000;
    Player game({.ground = {.now = DAY_NINE + 60 * FORTNIGHT, .live = true}});
    game.toTitle();
    game.wait(5);
    setStorySettings(R"({"seasonalMinLevel": 2})");
    game.toHub(2);
    const SeasonalNarrativeManager& story = Singleton::seasonalNarrativeManager();
    ASSERT_TRUE(game.waitUntil([&] { return story.isCurrentSeasonalSeasonActive(); }));
    EXPECT_TRUE(story.currentSeason()->isPlayable());

    game.enterFromTheHub();
    EXPECT_TRUE(game.shows("SeasonalNarrativeTokenCounterElement"));
    game.winAndGoHome();
    EXPECT_GE(story.getSeasonalTokensAmount(), 3);
}

struct Special : testing::Test {
    Special() {
        game.toHub(14);
        game.wait(5);
        openSeasonalStory();
    }
    static SeasonalNarrativeManager& story() { return Singleton::seasonalNarrativeManager(); }
    Player game;
};

TEST_F(Special, introduces_itself_once_and_its_hub_leads_into_the_theatre) {
    EXPECT_FALSE(story().introPopup());
    Singleton::user().setNarrativeFTUEShown(true);
    story().introPopup()->pushToQueue();
    game.press("NarrativeSeasonalStartPopup/playButton");
    game.press("NarrativeSeasonalFTUEPopup/buttonNext");
    game.press("NarrativeQuestMainPopup/helpButton");
    game.press("NarrativeSeasonalFTUEPopup/buttonNext");
    game.wait(1);
    game.tap("narrativeButton");
    game.wait(2);
    EXPECT_EQ(FLPopUpManager::queueLength(), 0);
    EXPECT_TRUE(story().isFTUEShown());

    story().claimTokens(45);
    story().currentSeason()->moveTo({0, 0, 1});
    watch(game);
    EXPECT_EQ(game.textOf("pearlsText"), "45");
    turnPage(game);
    game.press("nextPaidPart/ctaButton");
    game.wait(1.5);
    EXPECT_TRUE(says(game, "s101_ep1_sc1_line3"));
    EXPECT_EQ(game.textOf("pearlsText"), "5");

    NamedPopups::queue("NarrativeQuestMainPopup");
    game.wait(1);
    game.tap("narrativeButton");
    game.wait(2);
    EXPECT_TRUE(says(game, "s101_ep1_sc1_line3") && !game.stage().find(COVER));
    EXPECT_FALSE(story().finalRewardsClaimed());
}

TEST_F(Special, a_card_pays_once_and_coins_cut_its_rest_short) {
    Singleton::user().set(User::DEV_MENUS, true);
    NamedPopups::queue("NarrativeQuestMainPopup");
    game.press("questMedium/devClaim");
    EXPECT_FALSE(game.shows("questMedium/refreshButton")) << "nobody gives a finished quest away";
    game.press("questMedium/claimButton");
    game.tap(game.find("questMedium/claimButton")->globalBounds().center());
    game.wait(1.5);
    EXPECT_EQ(game.textOf("tokenCounter"), "20");

    game.press("questMedium/skipButton");
    game.press("buttonYes");
    game.wait(2);
    EXPECT_EQ(balanceOf("coins"), 70);
    EXPECT_TRUE(game.shows("questMedium/refreshButton") && !game.shows("NarrativeRefreshConfirmPopup"));

    openSeasonalStory(2);
    game.press("exitButton");
    NamedPopups::queue("NarrativeQuestMainPopup");
    game.wait(4);
    EXPECT_EQ(FLPopUpManager::queueLength(), 0);
}

TEST_F(Special, a_rest_ends_by_itself_and_not_for_whoever_cannot_pay) {
    NarrativeQuestManager& quests = story().questManager();
    quests.finishQuest("Easy");
    ASSERT_TRUE(Singleton::user().spendCurrency(80, "coins"));
    NamedPopups::queue("NarrativeQuestMainPopup");
    game.press("questEasy/skipButton");
    game.press("buttonYes");
    game.wait(2);
    game.press(rt::Key::Back);
    game.wait(2);
    EXPECT_TRUE(quests.isClaimed("Easy") && game.waitFor("buttonYes", 0));
    game.press("buttonNo");

    game.runtime().step(8 * 3600);
    game.wait(2);
    EXPECT_TRUE(!quests.isClaimed("Easy") && game.shows("questEasy/refreshButton"));
    EXPECT_EQ(balanceOf("coins"), 10);
}

// Whoever lacks the coins buys some after the end, in the store that has opened above the question.
TEST(SpecialQuest, costs_nothing_once_its_season_or_its_rest_has_ended) {
    constexpr int PRICE = 20, PACK = 100;
    for (const auto& [button, coins] :
         {std::pair("refreshButton", 90), {"refreshButton", 5}, {"skipButton", 5}}) {
        SCOPED_TRACE(testing::Message() << button << ", with " << coins << " coins");
        Player game;
        game.toHub(14);
        game.wait(5);
        const bool rests = std::string_view(button) == "skipButton";
        SeasonalNarrativeManager& story = openSeasonalStory(rests ? 300'000 : 3600);
        if (rests) story.questManager().finishQuest("Easy");
        if (coins < PRICE) {
            ASSERT_TRUE(Singleton::user().spendCurrency(balanceOf("coins") - coins, "coins"));
        }
        NamedPopups::queue("NarrativeQuestMainPopup");
        game.press(std::string("questEasy/").append(button));
        ASSERT_TRUE(game.waitFor("buttonYes"));
        if (coins < PRICE) game.press("buttonYes");
        game.wait(1);

        game.runtime().enterBackground();
        game.runtime().step(8 * 3600);
        game.runtime().enterForeground();
        if (coins < PRICE)
            Singleton::storeManager().getStoreObject("com.vantor.hollowmere.coins_1")->buy();
        else
            game.tap("buttonYes");
        game.wait(3);
        EXPECT_EQ(balanceOf("coins"), coins < PRICE ? coins + PACK : coins);
        EXPECT_FALSE(game.find("buttonYes"));
    }
}

TEST_F(Special, its_end_brings_the_last_chest_by_itself_once) {
    story().currentSeason()->moveTo({END, END, END});
    bus().send(CHANGE_CURRENT_SCREEN, "narrative");
    bus().send(NARRATIVE_SEASON_SCREEN_CHANGE_TAB, "special");
    bus().send(NARRATIVE_SEASON_SCREEN_OPEN_SPECIAL);
    watch(game);
    turnPage(game);
    const int gems = balanceOf("uranium");
    for (int most = 8; most > 0 && !game.shows("NarrativeQuestMainPopup"); --most) {
        game.press(rt::Key::Back);
        game.wait(1);
    }
    ASSERT_TRUE(game.shows("NarrativeQuestMainPopup"));
    NamedPopups::queue("NarrativeQuestMainPopup");
    game.wait(2);
    EXPECT_FALSE(game.shows("narrativeButton") || game.shows("questEasy") || game.shows("tokenCounter"));
    turnPage(game, 4);
    EXPECT_EQ(balanceOf("uranium"), gems);
    game.wait(12);
    closeRewardPopups(game);
    EXPECT_EQ(balanceOf("uranium"), gems + 10);
    EXPECT_FALSE(story().isCurrentSeasonalSeasonActive());
}

TEST_F(Special, which_ends_under_its_readers_eyes_says_that_it_comes_again) {
    openSeasonalStory(6);
    bus().send(CHANGE_CURRENT_SCREEN, "narrative");
    bus().send(NARRATIVE_SEASON_SCREEN_CHANGE_TAB, "special");
    game.wait(8);
    bus().send(UPDATE_NARRATIVE_SEASON_POPUP);
    EXPECT_TRUE(game.showsText("Coming soon")) << game.tree();
    EXPECT_FALSE(game.showsText("Finish season 100"));
}

// ---- vignettes ----

TEST(Vignettes, a_set_holds_its_own_pictures_once_and_replaces_the_last) {
    Services services;
    Singleton::bootstrapConfig().store("VignetteConfig", parseJson(R"([
        {"vignettekey": "v_world3_intro", "background": "a", "leftcharacterhead": "h"},
        {"vignettekey": "v_world3_intro", "enabled": true, "background": "a"},
        {"vignettekey": "v_world30_res", "enabled": true, "background": "b"},
        {"vignettekey": "v_world3_res", "background": "c"}])"));
    auto& sets = Singleton::service<VignetteDataManager>();
    sets.enqueueAssets(3);
    EXPECT_THAT(sets.loadedImages(), ElementsAre("a", "h", "c", "background_w1_1"));
    sets.enqueueAssets(-1, "v_world30_res");
    EXPECT_THAT(sets.loadedImages(), ElementsAre("b", "background_w1_1"));
    EXPECT_FALSE(Singleton::assetLoader().sceneExists("a"));
    for (const auto& [key, enabled] :
         {std::pair{"v_world3_intro", false}, {"v_world30_res", true}, {"x", false}})
        EXPECT_EQ(Singleton::vignetteManager().checkVignetteEnabled(key), enabled) << key;
}

TEST(Vignettes, one_comes_before_its_level_once_while_the_story_is_off) {
    Player game(
        {.documents = {{"FeaturesConfig", parseJson(R"({"vignettesEnabled": true, "narrative": {}})")}}});
    Recorder ear(START_GAME);
    for (const bool isFirstTime : {true, false}) {
        game.toHub(21);
        game.wait(5);
        game.press("nextLevelButton");
        game.press("PregameRevampPopup/button_next");
        game.wait(2);
        EXPECT_EQ(says(game, "v_world2_intro_1"), isFirstTime);
        for (int tap = 0; tap < 4 && isFirstTime; ++tap) turnPage(game, 0.2);
        game.waitForTheBoard();
    }
    EXPECT_EQ(ear.heard.size(), 2u);
}

TEST(Vignettes, an_events_comes_once_between_its_introduction_and_the_event) {
    Game game({.documents = {{"FeaturesConfig", parseJson(R"({"narrative": {}})")}}});
    game.toHub(5);
    game.wait(5);
    runEvent("run", R"({"defaultConfigId": "streak", "startVignette": "v_world2_res"})");
    for (const bool isFirstTime : {true, false}) {
        NamedPopups::queue("EventIntroPopup", {.eventId = "run"});
        game.press("EventIntroPopup/playBtn");
        game.wait(2);
        EXPECT_EQ(says(game, "v_world2_res_1"), isFirstTime);
        for (int tap = 0; tap < 3 && isFirstTime; ++tap) turnPage(game);
        game.wait(1);
        EXPECT_TRUE(game.shows("EventWinStreakPopup"));
        FLPopUpManager::closeAllPopUps();
        game.wait(1);
    }
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST(Vignettes, a_tutorial_goes_on_after_its_own_and_the_worlds_pictures_come_back) {
    Game game({.documents = {{"FeaturesConfig", parseJson(R"({"narrative": {}})")}}});
    game.toHub(5);
    game.wait(5);
    Recorder ear(TAP);
    bus().send(TUTORIAL_PLAY_VIGNETTE, parseJson(R"({"name": "v_world3_res"})"));
    game.press("skip_button");
    game.wait(2);
    EXPECT_EQ(ear.heard.size(), 1u);
    for (const rt::Value& row : VignetteManager::rowsOf("v_world1_res"))
        EXPECT_TRUE(Singleton::assetLoader().sceneExists(row["background"].toString()));
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST(Vignettes, play_a_screen_for_each_tap_and_close_once) {
    Game game;
    game.toHub(5);
    game.wait(5);
    int closed = 0;
    const auto open = [&](const char* key) {
        rt::make<VignettePopup>(key, [&] { ++closed; })->displayPopUp();
        game.wait(1);
    };
    open("v_world3_res");
    turnPage(game, 0);
    turnPage(game);
    EXPECT_TRUE(says(game, "v_world3_res_2"));
    turnPage(game);
    turnPage(game);
    EXPECT_TRUE(game.shows("vignette_grumwald") && !game.shows("vignette_pimble"));
    EXPECT_THAT(flawsOfWhatShows(game), IsEmpty());
    for (int tap = 0; tap < 3; ++tap) turnPage(game, 0.11);
    game.wait(1);
    EXPECT_EQ(closed, 1);

    open("no such scene");
    open("v_world1_intro");
    game.tap("skip_button");
    game.wait(1);
    EXPECT_EQ(closed, 3);
}

}  // namespace
