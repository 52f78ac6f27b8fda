// The tutorials of the game, as a player meets them.
#include "board/session/Board.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/tutorial/FtueLocator.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/layers/UIOverlayManager.h"
#include "runtime/display/Quad.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/HostMachine.h"
#include "services/player/User.h"
#include "services/sound/SoundNotification.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Avatars.h"
#include "support/Campaign.h"
#include "support/Collections.h"
#include "support/Player.h"
#include "support/Quests.h"
#include "support/ShippedLevels.h"
#include "support/SignIn.h"
#include "support/Story.h"
#include "support/Tutorials.h"
#include "ui/popups/GenericPopup.h"

#include <filesystem>
#include <fstream>
#include <ranges>

namespace test {
namespace {

using namespace game;

const TutorialManager& tutorials() {
    return Singleton::tutorialManager();
}

TEST(FirstSwap, is_the_only_one_that_is_taken_and_comes_again_after_a_kill) {
    Player game({.tutorials = true});
    for (const bool killed : {true, false}) {
        game.pressPlay();
        game.press("simpleMatchFtue/continue");
        game.waitForTheBoard();
        game.swipe(Move{{3, 3}, Direction::S});  // too early: ignored
        ASSERT_TRUE(game.waitToSee("tutorial_hand", 10));
        EXPECT_EQ(game.board().swapCount(), 0);
        if (killed) game.restart();
    }
    const int moves = game.board().matchManager().moveLeft();
    game.swipe(Move{{2, 5}, Direction::S});
    game.swipe(Move{{3, 3}, Direction::E});
    game.press(rt::Key::Back);
    EXPECT_TRUE(game.board().interactable() && game.shows("tutorial_hand") && !game.shows("SettingsPopUp"));

    game.swipe(Move{{3, 3}, Direction::S});
    game.press("tutorial_button");
    EXPECT_EQ(game.board().matchManager().moveLeft(), moves - 1);
    EXPECT_FALSE(tutorials().started() || game.shows("tutorial_overlay") || game.shows("tutorial_balloon"));
    EXPECT_EQ(Singleton::user().tutorialLevelCompleted(), 1);
}

TEST(FirstBooster, before_a_level_is_given_chosen_and_used_after_the_lesson) {
    Player game({.tutorials = true});
    game.toHub(4);
    game.press("nextLevelButton");
    ASSERT_TRUE(game.waitFor("plus_extra_moves_"));
    game.resize(1400, 800);
    game.wait(0.5);
    EXPECT_FALSE(game.find("tutorial_tapping_hand")
                     ->globalBounds()
                     .intersected(game.find("plus_extra_moves_")->globalBounds())
                     .empty())
        << "the hand follows the window";
    HostMachine::instance().setNetworkLink(false);
    game.press("NetworkUnavailablePopup/okButton");
    game.press("plus_extra_moves_");
    game.press("_button_next_");
    ASSERT_TRUE(game.waitFor("tutorial_button"));
    const int moves = game.board().matchManager().moveLeft();
    game.tap("tutorial_button");
    game.wait(4);
    EXPECT_EQ(game.board().matchManager().moveLeft(), moves + 5);
    EXPECT_EQ(Singleton::user().getBooster(User::PREGAME_BOOSTER, "plus_extra_moves"), 2);
}

TEST(FirstSavings, are_explained_where_they_are_first_listed) {
    Player game({.tutorials = true});
    game.toHub(49);
    game.press("tutorial_skip");  // the lesson at home
    game.press("nextLevelButton");
    EXPECT_TRUE(game.waitUntil([&game] { return game.showsText("piggy bank"); }, 10));
    EXPECT_FALSE(game.complainedOf("to point at"));
    HostMachine::instance().setNetworkLink(false);
    game.press("NetworkUnavailablePopup/okButton");
    game.press("tutorial_button");
    EXPECT_TRUE(game.waitFor("_button_next"));
    EXPECT_FALSE(tutorials().started());
}

TEST(FirstBooster, in_a_level_is_awarded_and_used_and_only_topped_up_after_a_loss) {
    Player game({.tutorials = true});
    game.toHub(6);
    BootstrapConfig::getLevelDictionary().find(6)->setMoves(1);
    game.press("nextLevelButton");
    for (const char* gift : {"x4", "x1"}) {
        game.press("PregameRevampPopup/button_next");
        ASSERT_TRUE(game.waitUntil([&] { return game.showsText(gift); })) << gift;
        game.press("tutorial_button");
        EXPECT_EQ(game.textOf("boostSlot0/amountText"), "4");
        game.press("boostSlot0");
        game.tap(game.find("tutorial_hand")->position());
        game.wait(5);
        EXPECT_EQ(Singleton::user().getBooster(User::BOOSTER, "single_block_breaker"), 3);
        EXPECT_FALSE(tutorials().started());
        game.swipeOnce();
        game.giveUp();
        game.press("replayButton");
    }
}

TEST(FirstBooster, is_given_no_more_once_its_level_is_won) {
    Player game({.tutorials = true});
    game.toHub(6);
    game.press("nextLevelButton");
    game.press("PregameRevampPopup/button_next");
    ASSERT_TRUE(game.waitUntil([] { return tutorials().active(); }));
    game.winAndSee();
    game.press("PostGameRevampPopup/buttonMap");
    ASSERT_TRUE(game.waitToSee("nextLevelButton"));
    const auto hammers = [] { return Singleton::user().getBooster(User::BOOSTER, "single_block_breaker"); };
    Singleton::user().adjustBooster(User::BOOSTER, "single_block_breaker", -hammers());
    for (int replay = 0; replay < 2; ++replay) {
        showCampaign("deep_link", R"({"type": "level", "level": 6})")->box->click("ok");
        game.press("PregameRevampPopup/button_next");
        game.swipeOnce();
        game.waitForTheBoard();
        EXPECT_EQ(hammers(), 0) << replay;
        game.board().matchManager().forceLose();
        game.giveUp();
        game.press("RetryRevampPopup/exitButton");
        ASSERT_TRUE(game.waitToSee("nextLevelButton"));
    }
}

// If a win brings boosters for the popup before a level, the next level must offer them.
TEST(FirstBooster, is_given_before_a_level_that_has_a_place_for_it) {
    const rt::Value entries = levelsIn("content/config/tutorial/TutorialConfig.json")["tutorial"];
    for (const auto& [id, entry] : entries.members()) {
        if (!id.starts_with("FTUE_LEVEL_")) continue;
        const int level = entry["numericId"].toInt();
        const std::string places = rt::toJson(shippedLevel(level + 1)["pregame_boosters"]);
        for (const rt::Value& gift : entry["rewards"].elements())
            EXPECT_NE(places.find('"' + gift["name"].toString() + '"'), std::string::npos) << id;
    }
}

TEST(FeatureTutorials, one_that_is_skipped_takes_nothing_from_the_level_before_which_it_came) {
    Player game({.tutorials = true});
    game.toHub(14);
    game.press("tutorial_skip");
    EXPECT_EQ(Singleton::user().tutorialLevelCompleted(), 0);
    game.press("nextLevelButton");
    game.press("PregameRevampPopup/button_next");
    EXPECT_TRUE(game.waitUntil([&] { return game.showsText("x4"); })) << "the gift of level 14";
}

TEST(Lessons, of_a_level_that_plays_itself_mark_that_level_and_not_the_next) {
    Player game({.tutorials = true});
    game.toHub(5);
    game.press("nextLevelButton");
    game.press("PregameRevampPopup/button_next");
    ASSERT_TRUE(game.waitUntil([] { return tutorials().active(); }));
    game.winAndSee();
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 6);
    EXPECT_EQ(Singleton::user().tutorialLevelCompleted(), 5);
}

TEST(FeatureTutorials, wait_for_their_feature_and_do_not_return_after_a_skip) {
    Player game;
    game.toHub(14);
    const std::string rest =
        R"(", "type": "map", "forced": true, "start_trigger": {"origin": "board", "name": "go"}})";
    loadTutorials(R"({"FTUE_AVATARS": {"id": "FTUE_AVATARS)" + rest +
                  R"(, "FTUE_NARRATIVE": {"id": "FTUE_NARRATIVE)" + rest +
                  R"(, "FTUE_COLLECTIONS": {"numericId": 3, "id": "FTUE_COLLECTIONS)" + rest + "}");
    TutorialManager& manager = Singleton::tutorialManager();
    const auto nextOne = [&] {
        bus().send(NotificationType::TUTORIAL_SKIP);
        manager.checkAvailableTutorial("map");
        return manager.tutorial()->id;
    };
    Singleton::user().setNarrativeFTUEShown(false);
    const auto popup = game.open<GenericPopup>("In", "the way");
    EXPECT_EQ(nextOne(), "FTUE_NARRATIVE");
    EXPECT_NE(popup->state(), BaseUIBuilderPopup::State::Open);
    test::switchAvatarsOn({"fern"});
    EXPECT_EQ(nextOne(), "FTUE_AVATARS");
    EXPECT_EQ(nextOne(), "FTUE_COLLECTIONS");
    EXPECT_EQ(manager.getTrackingId(), 301) << "its first step is for a game without the story";
}

TEST(FeatureTutorials, the_theatres_is_not_for_whoever_has_found_it_himself) {
    Player game;
    game.toHub(14);
    Singleton::user().setNarrativeFTUEShown(false);
    game.press("narrativeTab/button");
    game.press("NarrativeSeasonCoverElement/playButton");
    game.wait(1);
    EXPECT_GT(Singleton::user().getCurrencyBalance("pearls"), 0)
        << "what the lesson gives for the first part";

    game.restart();  // the story continues by itself, and shows no button to point at
    game.toHub(14);
    loadTutorials(R"({"FTUE_NARRATIVE": {"id": "FTUE_NARRATIVE", "type": "map", "forced": true,
                                         "start_trigger": {"origin": "board", "name": "go"}}})");
    Singleton::tutorialManager().checkAvailableTutorial("map");
    EXPECT_FALSE(Singleton::tutorialManager().tutorial());
}

TEST(FeatureTutorials, the_first_complete_quest_brings_one_once_in_a_life) {
    Player game;
    game.toHub(18);
    loadTutorials(
        R"({"claim": {"type": "quest", "forced": true, "start_trigger": {"origin": "board", "name": "go"}}})");
    const auto comesAtHome = [] {
        endTutorial();
        Singleton::tutorialManager().onMapReady(nullptr);
        return tutorials().started();
    };
    startTheFirstQuests();
    EXPECT_TRUE(comesAtHome());
    EXPECT_FALSE(comesAtHome());
}

TEST(FeatureTutorials, the_stores_is_that_of_its_variant_and_does_not_return_after_a_skip) {
    Player game({.tutorials = true});
    game.toTitle();
    Singleton::user().setNarrativeFTUEShown(true);
    game.toHub(22);
    ASSERT_TRUE(game.waitFor("tutorial_skip"));
    EXPECT_EQ(tutorials().tutorial()->id, "FTUE_EXPANDED_STORE");
    game.tap("tutorial_skip");
    Singleton::tutorialManager().checkAvailableTutorial("map");
    EXPECT_FALSE(tutorials().started());
    game.wait(2);
    game.press("storeTab");
    EXPECT_TRUE(game.waitFor("bundle_tiny/purchaseButton", 10)) << "nothing stays locked";
}

TEST(FeatureTutorials, the_albums_returns_after_a_skip_or_a_kill_until_its_sticker_is_placed) {
    Player game({.tutorials = true});
    game.toTitle();
    Singleton::user().setQuestFTUEShown(true);
    Singleton::user().setStoreFTUEShown(true);
    Singleton::user().setNarrativeFTUEShown(true);
    Singleton::user().setOneTimeSeen("FTUE_COLLECTIONS");
    const auto openThePack = [&] {
        game.press("stickersButton");
        game.press("tutorial_button");
        game.press("packButton");
        game.wait(2.5);
    };
    toTheAlbums(game);
    game.press("stickersButton");
    game.press("tutorial_skip");
    game.press(rt::Key::Back);
    openThePack();

    game.restart();
    toTheAlbums(game);
    openThePack();
    game.tap("packButton");
    ASSERT_TRUE(game.waitToSee("tutorial_tapping_hand", 10));
    game.press("sticker_nubbley/stickerButton");
    ASSERT_TRUE(game.waitFor("tutorial_button"));
    EXPECT_EQ(tutorials().tutorial()->id, "FTUE_ALBUM_PART_2");
    game.restart();
    toTheAlbums(game);
    game.press("stickersButton");
    game.wait(3);
    EXPECT_FALSE(tutorials().started());
}

TEST(FeatureTutorials, leave_the_player_in_peace_with_what_he_has_opened) {
    Player game;
    game.toHub(14);
    loadTutorials(
        R"({"tour": {"type": "map", "level": 1, "start_trigger": {"origin": "board", "name": "go"}}})");
    const auto cellar = rt::make<GenericPopup>("The", "cellar");
    auto& notice = game.stage().add<ContainerButton>();
    notice.add<rt::Quad>(100.f, 100.f, 0);
    bool isTapped = false;
    const auto finger = rt::make<Probe>();
    finger->on(notice, rt::TRIGGERED, [&] { isTapped = true; });
    finger->once(bus(), NotificationType::START_SCROLLING_SCREEN, [&] { cellar->displayPopUp(); });
    game.wait(12);
    EXPECT_TRUE(game.shows("GenericPopup"));
    EXPECT_FALSE(tutorials().started());
    game.stage().addChild(notice);
    game.tap(rt::Point{50, 50});
    EXPECT_TRUE(isTapped) << "what went deaf for the badges hears again";
    notice.removeFromParent();
    cellar->closePopUp();
    EXPECT_TRUE(game.waitUntil([] { return tutorials().started(); }, 5));
}

TEST(FeatureTutorials, let_the_player_take_what_a_campaign_has_brought) {
    Player game;
    game.toHub(14);
    loadTutorials(
        R"({"tour": {"type": "map", "level": 1, "start_trigger": {"origin": "board", "name": "go"}}})");
    const auto probe = rt::make<Probe>();
    probe->once(bus(), NotificationType::START_SCROLLING_SCREEN, [] { showCampaign(); });
    game.wait(30);  // the player reads the story
    EXPECT_TRUE(Singleton::crmManager().hasPopup());
    EXPECT_FALSE(tutorials().started());
    Singleton::crmManager().pressBackKey();
    EXPECT_TRUE(game.waitUntil([] { return tutorials().started(); }, 5));
}

TEST(FeatureTutorials, do_not_come_over_another_page_than_home) {
    const std::function<void(Player&)> WAYS_OFF[]{
        nullptr,
        [](Player& game) { game.tap("socialTab/button"); },
        [](Player& game) {  // the next page is still sliding in when home would start the tutorial
            game.wait(0.7);
            game.swipe(rt::Point{600, 600}, rt::Point{60, 600});
        },
    };
    for (const auto& turnThePage : WAYS_OFF) {
        Player game;
        game.toHub(14);
        loadTutorials(
            R"({"tour": {"type": "map", "level": 1, "start_trigger": {"origin": "board", "name": "go"}}})");
        if (turnThePage) turnThePage(game);
        EXPECT_EQ(game.waitUntil([] { return tutorials().started(); }, 10), !turnThePage);
    }
}

TEST(FeatureTutorials, keep_whoever_signs_in_elsewhere_at_home_and_outlast_a_look_at_another_window) {
    Player game;
    game.toHub(14);
    game.wait(5);
    game.press("socialTab");
    loadTutorials(R"({"tour": {"type": "map", "level": 1, "forced": true, "steps": [{"next_trigger": {}}],
                               "start_trigger": {"origin": "tutorial", "name": "immediate"}}})");
    signIn(game);
    ASSERT_TRUE(game.waitToSee("FacebookLivesPopup", 10));
    game.press(rt::Key::Back);
    EXPECT_TRUE(game.waitUntil([] { return tutorials().active(); }, 20));
    game.wait(2);
    EXPECT_TRUE(PopupFlowManager::isAtHome());

    game.runtime().enterBackground();
    game.runtime().enterForeground();
    game.wait(5);
    EXPECT_TRUE(tutorials().active());
}

TEST(StepCommands, play_a_sound_and_a_vignette_unless_the_story_has_replaced_those) {
    Player game;
    game.toHub();
    Recorder ear(NotificationType::TAP);
    SoundNotification wanted;
    ear.probe->on(bus(), SoundNotification::MESSAGE, [&](const SoundNotification& sound) { wanted = sound; });
    game.command("playSound -name hm_sfx_coins_purchased -delay 0.5");
    EXPECT_EQ(std::pair(wanted.soundName, wanted.soundDelay),
              std::pair(std::string("hm_sfx_coins_purchased"), 0.5));

    const char* vignette =
        R"(dispatchEvent -type board -name tutorialPlayVignette -data {"name":"none_such"})";
    game.command(vignette);
    EXPECT_EQ(ear.heard.size(), 1u);
    setStorySettings(R"({"enabled": false})");
    game.command(vignette);
    EXPECT_TRUE(game.waitUntil([&] { return ear.heard.size() == 2; }))
        << "a scene that cannot be played is passed over";

    game.command(R"(dispatchEvent -type board -name tutorialPlayVignette -data {"name":"v_world1_intro"})");
    ASSERT_TRUE(game.waitToSee("VignettePopup", 10));
    game.wait(2);
    EXPECT_EQ(ear.heard.size(), 2u);
    for (int taps = 0; taps < 12 && game.shows("VignettePopup"); ++taps) {
        game.tap(rt::Point{320, 600});
        game.wait(1.5);
    }
    EXPECT_EQ(ear.heard.size(), 3u);
}

// Levels change, and a step that points at a missing object only writes to the log.
class ShippedLesson : public testing::TestWithParam<int> {};

TEST_P(ShippedLesson, finds_what_it_points_at_and_ends_within_three_balloons) {
    Player game({.tutorials = true});
    game.toHub();
    const rt::Value entries = BootstrapConfig::getConfig("TutorialConfig")["tutorial"];
    int index = 0;
    for (const auto& [id, entry] : entries.members()) {
        const int level = entry["level"].toInt();
        if (entry["type"] != "level" || level == 1 || level == 6 || index++ % 4 != GetParam()) continue;
        SCOPED_TRACE(id);
        const auto card = FTUEConfigVO::get()->levels;
        EXPECT_TRUE(!card.contains(level) || card.at(level).ftue == "AwardBoostersFtue")
            << "its mark hides the card";
        game.toLevel(level);
        Singleton::tutorialManager().forceOnStartLevel();
        ASSERT_TRUE(game.waitToSee("tutorial_balloon", 20));
        for (int balloon = 0; balloon < 3 && tutorials().started(); ++balloon) {
            if (const rt::DisplayObject* hand = game.find("tutorial_hand")) {
                const rt::Point from = hand->position();
                game.wait(1.1);
                game.swipe(from, hand->position());
                game.wait(1);
            } else {
                game.tap("tutorial_button");
            }
        }
        EXPECT_EQ(Singleton::user().tutorialLevelCompleted(), level);
        EXPECT_FALSE(game.complainedOf("to point at") || game.complainedOf("texture"));
        bus().send(NotificationType::EXIT_GAME);
    }
}

INSTANTIATE_TEST_SUITE_P(EveryFourth, ShippedLesson, testing::Range(0, 4));

// If someone changes a level, its lesson must still light up the pieces that it explains.
TEST(ShippedLessons, light_up_what_they_are_about) {
    const std::map<std::string, std::vector<std::string>> subjects{
        {"FTUE_SWAP", {"match_object"}},
        {"FTUE_TILES", {"clearable"}},
        {"FTUE_BOMB", {"match_object"}},
        {"FTUE_MALLET", {"crate"}},
        {"FTUE_DARK_TILES", {"clearable"}},
        {"FTUE_HONEY", {"honey"}},
        {"FTUE_TUGBOAT", {"row_breaker"}},
        {"FTUE_DIG", {"collectible_dirt"}},
        {"FTUE_BEES", {"bee"}},
        {"FTUE_LIGHTHOUSE", {"rainbow", "row_breaker"}},
        {"FTUE_PORTALS", {"portal_inlet"}},
        {"FTUE_PATH", {"path_gems"}},
        {"FTUE_BELT", {"conveyor_belt"}},
        {"FTUE_RUNNER", {"skidder"}},
        {"FTUE_FIRE", {"fire"}},
        {"FTUE_LOLLIES", {"popsicle"}},
        {"FTUE_DISCO", {"disco_square"}},
        {"FTUE_TOYS_SWAP", {"swap_anywhere"}},
        {"FTUE_TOYS_BOMB", {"bomb_breaker"}},
        {"FTUE_TOYS_UNDO", {"undo_move_spam"}},
        {"FTUE_PUMPS", {"fountain_path_gems_target"}},
        {"FTUE_NECKLACES", {"collectable_vessa"}},
        {"FTUE_CHUTES", {"spawner"}},
        {"FTUE_SHIELDS", {"shield"}},
        {"FTUE_MAGNET", {"magnet"}},
        {"FTUE_CLUTTER", {"boss_obstacle"}},
        {"FTUE_BUSHES", {"bush_blocker"}},
        {"FTUE_SNAIL", {"snail_head"}},
        {"FTUE_SHELLS", {"snail_shell"}},
        {"FTUE_NEST", {"snail_shell_spawner"}},
        {"FTUE_CHAMBER", {"cryo_chamber"}},
        {"FTUE_CAPSULE", {"capsule"}},
        {"FTUE_HONEY_POT", {"fountain_honey"}},
        {"FTUE_ROCKETS", {"rocket_pop"}},
        {"FTUE_BIG_PIE", {"color_pie"}}};
    const rt::Value lessons = levelsIn("content/config/tutorial/TutorialConfig.json")["tutorial"];
    for (const auto& [id, lesson] : lessons.members()) {
        if (lesson["type"] != "level") continue;
        ASSERT_TRUE(subjects.contains(id)) << id << " has no subject here";
        const rt::Value level = shippedLevel(lesson["level"].toInt());
        std::map<std::string, std::set<std::string>> words;  // by cell
        const auto note = [&](const rt::Value& pieces) {
            for (const auto& [cell, index] : pieces.members())
                for (const char* key : {"type", "modifierType"})
                    words[cell].insert(level["object_db"][std::size_t(index.toInt())][key].toString());
        };
        note(level["objects"]);
        for (const auto& [number, layer] : level["layers"].members()) note(layer);
        const auto isMeant = [&](const std::set<std::string>& here) {
            return std::ranges::any_of(subjects.at(id),
                                       [&](const auto& word) { return here.contains(word); });
        };

        std::set<std::string> tools;
        for (const rt::Value& tool : level["boosters"].elements()) tools.insert(tool.toString());
        EXPECT_TRUE(isMeant(tools) || std::ranges::any_of(words | std::views::values, isMeant)) << id;
        for (const rt::Value& step : lesson["steps"].elements())
            for (const rt::Value& line : step["commands"].elements())
                if (const auto command = GameCommand::fromString(line.text()); command.name == "showOverlay")
                    for (const rt::Value& target : command.param["objects"].elements())
                        if (const auto cell = words.find(target.toString()); cell != words.end()) {
                            EXPECT_TRUE(isMeant(cell->second)) << id << " at " << cell->first;
                        }
    }
}

TEST(ShippedLessons, keep_the_callouts_of_a_duel_away_until_they_are_over) {
    Player game({.tutorials = true});
    game.toLevel(118);
    Singleton::tutorialManager().forceOnStartLevel();
    EXPECT_FALSE(
        game.waitUntil([&game] { return game.showsText("Ready?") || game.showsText("Fight!"); }, 10));
    EXPECT_TRUE(game.shows("tutorial_balloon"));
}

TEST(ShippedTutorials, send_and_await_only_notifications_that_the_game_knows) {
    std::string declarations;
    for (const auto& file : std::filesystem::directory_iterator("src/services/bus"))
        declarations.append(std::istreambuf_iterator<char>(std::ifstream(file.path()).rdbuf()), {});
    const auto expectKnown = [&](const rt::Value& name) {
        EXPECT_NE(declarations.find('"' + name.toString() + "\"}"), std::string::npos) << name.toString();
    };

    Player game({.tutorials = true});
    game.toTitle();
    const rt::Value entries = BootstrapConfig::getConfig("TutorialConfig")["tutorial"];
    for (const auto& [id, entry] : entries.members()) {
        if (entry["start_trigger"]["origin"] == "notification") expectKnown(entry["start_trigger"]["name"]);
        for (const rt::Value& step : entry["steps"].elements()) {
            if (step["next_trigger"]["origin"] == "notification") expectKnown(step["next_trigger"]["name"]);
            for (const rt::Value& line : step["commands"].elements())
                if (const auto command = GameCommand::fromString(line.text());
                    command.name == "dispatchEvent")
                    expectKnown(command.param["name"]);
        }
    }
}

}  // namespace
}  // namespace test
