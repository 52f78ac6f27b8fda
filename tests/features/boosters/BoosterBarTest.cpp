// Covers BoosterOffer, BoosterAnimationEffect, BreakerEffects, GameAIController and BatchDisplay.
#include "board/ai/AIPlayer.h"
#include "board/boosters/TapBoosters.h"
#include "board/session/GameController.h"
#include "features/boosters/Toys.h"
#include "features/level/boosters/BoostSlot.h"
#include "features/level/boosters/BoosterManager.h"
#include "features/level/boosters/BoostsElement.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/level/boosters/effects/SwapGemsEffect.h"
#include "features/level/round/BoardService.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/quests/GenericQuestManager.h"
#include "features/story/Narrative.h"
#include "runtime/rig/Armature.h"
#include "runtime/touch/Input.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/User.h"
#include "support/Hand.h"
#include "support/ModeLevels.h"
#include "support/Story.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/animation/AnimationManager.h"
#include "ui/effects/particles/ParticleField.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using test::Player;
using testing::ElementsAre;
using testing::IsEmpty;

void tapCell(Player& game, int x, int y) {
    const GameView& view = *GameMainScreen::instance()->boardView();
    game.tap(view.localToGlobal(view.centreOf({x, y})));
}

void give(std::string_view booster, int amount) {
    Singleton::user().adjustBooster(User::BOOSTER, booster, amount);
}

int stockOf(std::string_view booster) {
    return Singleton::user().getBooster(User::BOOSTER, booster);
}

AbstractBooster* inHand() {
    return BoosterManager::instance().currentBooster();
}

struct BoosterBar : testing::Test {
    ~BoosterBar() override { EXPECT_THAT(game.complaints(), IsEmpty()); }

    BoostSlot& slot(int index) { return game.the<BoostSlot>("boostSlot" + std::to_string(index)); }
    void waitUntilSpent() {
        ASSERT_TRUE(game.waitUntil([] { return !inHand(); }, 8));
        game.waitForTheBoard();
    }

    Player game;
};

TEST_F(BoosterBar, shows_the_four_best_in_their_order_and_strangers_first) {
    playWith(game, {"undo_move_spam", "bomb_breaker", "row_breaker", "shuffle_booster", "spoon",
                    "single_block_breaker"});
    std::vector<std::string> shown;
    for (int i = 0; game.shows("boostSlot" + std::to_string(i)); ++i) shown.push_back(slot(i).boost());
    EXPECT_THAT(shown, ElementsAre("spoon", "single_block_breaker", "row_breaker", "bomb_breaker"));

    give("spoon", 1);
    game.tap("boostSlot0");
    EXPECT_FALSE(slot(0).selected()) << "what is no tool must not block the bar";
    EXPECT_TRUE(slot(1).enabled());
}

TEST_F(BoosterBar, is_deaf_until_the_board_is_in_and_while_a_move_runs) {
    game.toLevel(14);
    ASSERT_TRUE(game.waitToSee("boostSlot1"));
    give("row_breaker", 10);
    EXPECT_FALSE(game.reachablePointOf(slot(1)));
    EXPECT_EQ(game.the<rt::TextField>("boostSlot1/amountText").format().size, 36);
    EXPECT_TRUE(game.shows("boostSlot0/boosterPlus"));

    game.waitForTheBoard();
    game.wait(1);
    game.swipeOnce();
    game.tap("boostSlot1");
    EXPECT_FALSE(inHand());
    game.waitForTheBoard();
    game.tap("boostSlot1");
    EXPECT_TRUE(inHand());
}

TEST_F(BoosterBar, an_aimed_booster_is_paid_for_when_it_has_struck_and_not_when_it_is_put_back) {
    playWith(game, {"single_block_breaker", "row_breaker", "column_breaker", "swap_anywhere"});
    for (int index = 0; index < 4; ++index) {
        const std::string name = "boostSlot" + std::to_string(index), boost = slot(index).boost();
        SCOPED_TRACE(boost);
        give(boost, 2);
        test::Recorder ear(BOOSTER_SELECTED, BOOSTER_UNSELECTED, BOOSTER_USED, BOOSTER_CANCELLED);
        const test::Recorder rests(GameLoopEvent::FINALIZE_MOVE);
        game.tap(name);
        EXPECT_TRUE(slot(index).selected());
        EXPECT_FALSE(slot((index + 1) % 4).enabled());
        game.tap(name);
        EXPECT_FALSE(inHand());
        EXPECT_EQ(stockOf(boost), 2);

        game.tap(name);
        tapCell(game, 4, 4);
        if (boost == "swap_anywhere") tapCell(game, 0, 7);
        game.wait(1);
        game.tap(name);
        EXPECT_TRUE(inHand()) << "too late to put it back";
        waitUntilSpent();
        EXPECT_EQ(game.textOf(name), "1");
        EXPECT_EQ(stockOf(boost), 1);
        EXPECT_THAT(ear.heard,
                    ElementsAre("boosterSelected", "boosterUnselected", "boosterSelected", "booster_used"));
        EXPECT_EQ(rests.heard.size(), 1u) << "a second rest would make a swapper hand its piece back";
    }
    EXPECT_EQ(BoosterManager::instance().inGameBoostersUsed(), 4);
    EXPECT_EQ(game.board().matchManager().move(), 0);
}

TEST_F(BoosterBar, one_that_needs_no_aim_is_paid_for_only_if_it_acts) {
    playWith(game, {"bonus_detonator", "shuffle_booster", "undo_move_spam", "plus_extra_moves"});
    for (int i = 0; i < 4; ++i) give(slot(i).boost(), 1);
    for (GameObject* piece : game.board().objects())
        ASSERT_FALSE(piece->hasComponentOfType(ComponentType::BREAKER));
    EXPECT_FALSE(slot(2).enabled());

    test::Recorder ear(BOOSTER_USED, BOOSTER_CANCELLED);
    std::vector<std::string> reported;
    ear.probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const rt::Value& entry) {
        const std::string item = entry["item_id"].toString();
        if (entry["event"].text() == "GAME_POWERUP")
            reported.push_back(item + " " + std::to_string(stockOf(item)));
    });
    game.tap("boostSlot0");
    EXPECT_FALSE(slot(2).enabled());
    game.tap("boostSlot2");
    EXPECT_THAT(ear.heard, ElementsAre("booster_cancelled"));
    EXPECT_EQ(stockOf("bonus_detonator") + stockOf("undo_move_spam"), 2);

    game.tap("boostSlot1");
    EXPECT_FALSE(slot(3).enabled());
    waitUntilSpent();
    EXPECT_EQ(stockOf("shuffle_booster"), 0);

    const int moves = game.board().matchManager().moveLeft();
    game.tap("boostSlot3");
    EXPECT_EQ(game.board().matchManager().moveLeft(), moves + 5);
    EXPECT_EQ(stockOf("plus_extra_moves"), 0);

    game.board().matchManager().keepPlaying(0, std::array{GameObjectType::X_BREAKER});
    game.wait(2);
    game.tap("boostSlot0");
    waitUntilSpent();
    EXPECT_EQ(stockOf("bonus_detonator"), 0);
    EXPECT_THAT(reported, ElementsAre("shuffle_booster 0", "plus_extra_moves 0", "bonus_detonator 0"));

    test::bus().send(FAIL_GAME);
    EXPECT_EQ(BoosterManager::instance().inGameBoostersUsed(), 0);
}

TEST_F(BoosterBar, unlimited_moves_need_no_stock_until_their_time_is_over) {
    playWith(game, {"plus_extra_moves"});
    Singleton::unlimitedBoosterManager().grant("plus_extra_moves", 2000);
    const int moves = game.board().matchManager().moveLeft();
    game.tap("boostSlot0");
    EXPECT_EQ(stockOf("plus_extra_moves"), 0);
    game.wait(3);
    game.tap("boostSlot0");
    EXPECT_EQ(game.board().matchManager().moveLeft(), moves + 5);
}

TEST_F(BoosterBar, one_that_is_bought_goes_into_the_hand_but_not_after_the_offer_was_declined) {
    playWith(game, {"single_block_breaker"});
    game.tap("boostSlot0");
    game.wait(1);
    game.press(rt::Key::Back);
    game.wait(1);
    Singleton::user().adjustBooster(User::BOOSTER, "single_block_breaker", 1, User::Source::Purchased);
    EXPECT_FALSE(inHand());

    give("single_block_breaker", -1);
    game.tap("boostSlot0");
    game.press("Buy_button");
    EXPECT_TRUE(game.waitUntil([] { return inHand(); }, 5));
    EXPECT_EQ(stockOf("single_block_breaker"), 3);
    EXPECT_EQ(game.coins(), 0);
    EXPECT_TRUE(game.showsText("Tap a piece to knock it out."));
    EXPECT_TRUE(game.waitUntil([&] { return game.showsText("-90\ncoins"); }, 1));
    tapCell(game, 4, 4);
    waitUntilSpent();
    EXPECT_FALSE(game.showsText("Tap a piece to knock it out."));
}

TEST_F(BoosterBar, a_toy_level_has_its_own_allowance_which_is_locked_between_uses) {
    playWith(game, {"plus_extra_moves"},
             R"({"boosters": {"plus_extra_moves": 2}, "move_interval": 2, "uses_per_move": 1})");
    give("plus_extra_moves", 7);
    EXPECT_EQ(slot(0).count(), 2);
    for (const int left : {1, 0}) {
        game.tap("boostSlot0");
        EXPECT_EQ(slot(0).count(), left);
        for (int moves = 0; moves < 2; ++moves) {
            game.waitForTheBoard();
            EXPECT_FALSE(slot(0).enabled()) << moves;
            game.swipeOnce();
        }
        game.waitForTheBoard();
        EXPECT_TRUE(slot(0).enabled());
    }
    game.tap("boostSlot0");
    EXPECT_FALSE(game.waitFor("Buy_button", 1));
    EXPECT_EQ(stockOf("plus_extra_moves"), 7);
}

TEST_F(BoosterBar, an_allowance_of_two_a_move_locks_after_the_second_and_no_shuffle_opens_it) {
    playWith(game, {"shuffle_booster"}, R"({"boosters": {"shuffle_booster": 3}, "uses_per_move": 2})");
    for (const bool open : {true, false}) {
        game.tap("boostSlot0");
        waitUntilSpent();
        EXPECT_EQ(slot(0).enabled(), open);
    }
    game.board().noMoves();
    game.waitForTheBoard();
    game.wait(1);
    EXPECT_FALSE(slot(0).enabled());
}

TEST_F(BoosterBar, a_level_that_restarts_under_a_booster_in_flight_costs_nothing) {
    playWith(game, {"row_breaker"});
    give("row_breaker", 1);
    game.command("booster -type plus_extra_moves");
    game.tap("boostSlot0");
    tapCell(game, 4, 4);
    game.wait(1);
    test::bus().send(START_GAME, {GameMainScreen::instance()->level(), true});
    game.waitForTheBoard();
    game.wait(3);
    EXPECT_EQ(stockOf("row_breaker"), 1);
    EXPECT_EQ(BoosterManager::instance().inGameBoostersUsed(), 0);
    EXPECT_TRUE(game.board().canHint());
}

TEST_F(BoosterBar, commands_start_the_mallet_by_default_and_never_replace_what_is_in_hand) {
    playWith(game, {"row_breaker"});
    test::Recorder ear(CURRENT_BOOSTER_CHANGE, BOOSTER_USED, BOOSTER_CANCELLED);
    game.command("booster -type magnet");
    EXPECT_THAT(ear.heard, IsEmpty());
    game.command("booster");
    game.command("booster -type row_breaker");
    EXPECT_EQ(inHand()->type, BoosterType::SINGLE_BLOCK_BREAKER);
    game.command("cancel_booster");
    EXPECT_THAT(ear.heard, ElementsAre("current_booster_change", "current_booster_change"));

    game.command("booster -type plus_extra_moves");
    game.board().matchManager().forceWin();
    ASSERT_TRUE(game.waitUntil([] { return BoosterManager::instance().inGameBoostersUsed() == 0; }));
    EXPECT_EQ(BoosterManager::instance().usedInLastLevel().inGame, 1);
}

TEST_F(BoosterBar, a_tool_whose_rig_is_not_loaded_strikes_at_once) {
    playWith(game, {});
    game.command("booster -type column_breaker");
    tapCell(game, 4, 4);
    EXPECT_FALSE(game.board().getObject({4, 4}));
    EXPECT_TRUE(game.waitUntil([] { return !inHand(); }, 0.5));
    EXPECT_EQ(BoosterManager::instance().inGameBoostersUsed(), 1);
}

TEST_F(BoosterBar, a_wiggle_lasts_until_the_tap_and_the_automated_player_can_use_a_tool) {
    playWith(game, {"row_breaker"});
    give("row_breaker", 1);
    test::bus().send(WIGGLE, rt::Value::object({{"boosterName", "row_breaker"}}));
    const rt::DisplayObject& picture = *game.find("boostSlot0/rowBreakerContainer");
    const auto wiggles = [&] { return game.waitUntil([&] { return picture.rotation() != 0; }, 2); };
    game.wait(3);
    EXPECT_TRUE(wiggles());

    BoostsElement::testInstance.get()->testRandomBoosterSelection();
    EXPECT_FALSE(wiggles() || game.shows("boostSlot0/glow"));
    BoosterManager::instance().testInstance()->testActivateBooster(0.5);
    waitUntilSpent();
    EXPECT_EQ(stockOf("row_breaker"), 0);
}

TEST(ToyLevel, a_move_that_is_taken_back_leaves_orders_quests_and_tokens_as_they_were) {
    Player game;
    game.toLevel(98);
    test::openSeasonalStory();
    LevelDef level = *BootstrapConfig::getLevelDictionary().find(98);
    level.boosters = {"undo_move_spam"};
    level.data = {rt::parseJson(
        R"({"type": "unlimited_booster", "boosters": {"undo_move_spam": 20}, "uses_per_move": 20})")};
    play(game, level);
    game.wait(4);
    for (GameObject* piece : game.board().objects()) piece->hasToken = true;
    const auto order = [&] { return game.textOf("speechBubble_1"); };
    const auto tokens = [] { return Singleton::seasonalNarrativeManager().getTemporalTokens(); };
    ASSERT_EQ(order(), "28");

    int moves = 0;
    for (AIPlayer player(Singleton::gameController(), AIStyle::Weighing); order() == "28"; ++moves) {
        ASSERT_TRUE(player.makeMove());
        game.waitForTheBoard();
        game.wait(4);
    }
    EXPECT_GT(tokens(), 0);
    for (; moves > 0; --moves) {
        game.tap("boostSlot0");
        game.wait(2);
    }
    EXPECT_EQ(order(), "28");
    EXPECT_EQ(tokens(), 0);
    EXPECT_THAT(Singleton::questManager().explodeCollectData(), IsEmpty());
    EXPECT_EQ(game.board().score(), 0);
    EXPECT_FALSE(game.the<BoostSlot>("boostSlot0").enabled());
    EXPECT_THAT(game.complaints(), IsEmpty());
}

// The board is busy while the boss or the runner acts, and they may begin while a tool is still at work.
TEST(BoostersInTheModes, win_a_level_on_screen_exactly_as_they_do_unseen) {
    constexpr rt::Name TOOLS[] = {BoosterType::ROW_BREAKER, BoosterType::COLUMN_BREAKER,
                                  BoosterType::BOMB_BREAKER, BoosterType::SINGLE_BLOCK_BREAKER};
    for (const rt::Value& record : {test::bossLevel(), test::runnerLevel(), test::fireLevel()}) {
        LevelDef level = readLevel(record);
        SCOPED_TRACE(level.mode);
        level.boosters.assign(std::begin(TOOLS), std::end(TOOLS));
        Player game;
        game.toHub(6);
        play(game, level);
        const MatchManager& match = game.board().matchManager();
        const auto isPlayersTurn = [&] {
            const bool open = game.board().interactable() && FLPopUpManager::getAllPopUps().empty();
            return !inHand() && (open || match.complete());
        };
        ASSERT_TRUE(game.waitUntil(isPlayersTurn));

        GameController unseen;
        unseen.loadLevel(BoardService::instance().planOf(level), {.seed = game.board().options().seed});
        unseen.board().start();
        unseen.board().advanceTime();
        test::Hand hand(unseen.board());
        for (int turn = 0; turn < 80 && match.playing(); ++turn) {
            const rt::Name tool = TOOLS[turn % 4];
            const Cell cell{1 + turn % 5, 1 + turn / 2 % 5};
            if (!hand.take(tool).tap(cell.x, cell.y).holding()) {
                BoosterManager::instance().start(tool);
                tapCell(game, cell.x, cell.y);
                ASSERT_TRUE(game.waitUntil(isPlayersTurn, 40)) << turn;
            }
            ASSERT_EQ(match.complete(), unseen.matchManager().complete()) << turn;
            if (match.playing()) {
                ASSERT_EQ(game.board().score(), unseen.board().score()) << turn;
            }
        }
        EXPECT_EQ(match.move(), 0);
        EXPECT_TRUE(game.waitFor("PostGameRevampPopup", 120));
        EXPECT_EQ(BoosterManager::instance().usedInLastLevel().inGame, hand.used);
        EXPECT_THAT(game.complaints(), IsEmpty());
    }
}

TEST(BoosterLooks, every_season_has_its_rigs) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"halloween2020", "row_breaker", "halloween_horizontal_booster"},
        {"halloween2020", "column_breaker", "vertical_booster"},
        {"christmas2020", "row_breaker", "horizontal_booster_xmas"},
        {"christmas2020", "column_breaker", "vertical_booster_xmas"},
        {"christmas2020", "single_block_breaker", "single_booster_xmas"}};
    for (const auto& [season, booster, rig] : cases) {
        Player game({.documents = {{"FeaturesConfig", rt::Value::object({{"seasonal_skin", season}})}}});
        playWith(game, {booster});
        BoosterManager::instance().start(rt::Name::of(booster));
        tapCell(game, 4, 4);
        std::vector<std::string> rigs;
        test::walk(GameMainScreen::instance()->boardView()->effectsContainer(),
                   [&](rt::DisplayObject& shown, int) {
                       if (const auto* armature = dynamic_cast<rt::Armature*>(&shown))
                           rigs.push_back(armature->armatureName().text());
                   });
        EXPECT_THAT(rigs, ElementsAre(rig));
        EXPECT_TRUE(game.waitUntil([] { return !inHand(); }, 5));
        EXPECT_THAT(game.complaints(), IsEmpty());
    }
}

TEST(BoosterLooks, swapped_pieces_pass_each_other_on_different_curves) {
    using enum SwapGemsEffect::Flight;
    EXPECT_EQ(SwapGemsEffect::middleOf(There, {300, 100}, {300, 400}), (rt::Point{112.5, 250}));
    EXPECT_EQ(SwapGemsEffect::middleOf(Back, {300, 100}, {300, 400}), (rt::Point{187.5, 250}));
    EXPECT_EQ(SwapGemsEffect::middleOf(There, {100, 200}, {400, 200}), (rt::Point{200, 100}));
    EXPECT_EQ(SwapGemsEffect::middleOf(Back, {100, 200}, {400, 200}), (rt::Point{200, 300}));
}

test::GameOptions withComforts(std::string_view json) {
    return {.documents = {{"QoLConfig", rt::parseJson(json)},
                          {"FirstTryWinConfig", rt::parseJson(R"({"enabled": false})")}}};
}

TEST(LevelComforts, the_mascot_makes_the_bar_sparkle_unless_moves_were_added_meanwhile) {
    Player game(withComforts(
        R"({"lemur": {"enabled": true, "minLevel": 1, "activationMove": 3, "showLemur": true, "timeIn": 0.4,
        "timeOut": 0.3, "duration": 1, "shake": 6, "xPositionPercent": 1, "yPositionPercent": 0.8, "yInitialPositionPercent": 1}})"));
    playWith(game, {"row_breaker"});
    const auto sparklesAfter = [&](std::initializer_list<int> movesLeft) {
        for (const int left : movesLeft) {
            test::bus().send(LEMUR, rt::Value::object({{"movesLeft", left}}));
            game.wait(0.5);
        }
        EXPECT_TRUE(game.shows("LemurElement"));
        game.wait(3);
        EXPECT_FALSE(game.shows("LemurElement"));
        bool sparkles = false;
        test::walk(*game.find("boostSlot0"), [&](rt::DisplayObject& shown, int) {
            if (const auto* field = dynamic_cast<ParticleField*>(&shown))
                sparkles = !field->particles().empty();
        });
        return sparkles;
    };
    EXPECT_TRUE(sparklesAfter({4, 3, 2}));
    EXPECT_FALSE(sparklesAfter({3, 8}));
}

TEST(LevelComforts, the_speed_up_shortens_the_celebration_and_ends_with_it) {
    std::vector<int> frames;
    for (const bool tapped : {false, true}) {
        Player game(withComforts(R"({"speedKing": {"enabled": true, "speed": 2}})"));
        playWith(game, {});
        game.board().matchManager().forceFanfare();
        ASSERT_TRUE(game.waitFor("SpeedKingElement/button"));
        const AnimationManager& animations = Singleton::animationManager();
        if (tapped) {
            game.tap("SpeedKingElement/button");
            EXPECT_FALSE(game.shows("SpeedKingElement/button"));
            EXPECT_DOUBLE_EQ(Singleton::gameConfig().ANIMATION_SPEED, 0.5);
            EXPECT_DOUBLE_EQ(animations.EXPLODE_DELAY_DURATION, 0.035);
            EXPECT_FLOAT_EQ(animations.MOVE_FAIL_THRESHOLD, 0.425f);
        }
        int& waited = frames.emplace_back();
        ASSERT_TRUE(game.waitUntil([&] { return ++waited, game.board().matchManager().ended(); }, 120));
        game.wait(6);
        EXPECT_EQ(Singleton::gameConfig().ANIMATION_SPEED, 1);
        EXPECT_EQ(animations.EXPLODE_DELAY_DURATION, 0.07);
        EXPECT_THAT(game.complaints(), IsEmpty());
    }
    EXPECT_LT(frames[1], frames[0] * 0.4);
}

TEST(LevelComforts, the_speed_up_can_be_reached_where_a_tap_skips_the_celebration) {
    Player game(
        {.documents = {{"QoLConfig", rt::parseJson(R"({"speedKing": {"enabled": true, "speed": 2}})")}}});
    playWith(game, {});
    game.board().matchManager().forceFanfare();
    ASSERT_TRUE(game.waitFor("SpeedKingElement/button"));
    game.tap("SpeedKingElement/button");
    EXPECT_FALSE(game.board().matchManager().ended());
    EXPECT_DOUBLE_EQ(Singleton::gameConfig().ANIMATION_SPEED, 0.5);
    game.tap(rt::Point{320, 500});
    EXPECT_TRUE(game.board().matchManager().ended());
}

TEST(LevelDevTools, only_a_developer_has_them_and_they_restart_and_win_a_level) {
    Player game;
    playWith(game, {});
    EXPECT_FALSE(game.shows("Dev Tool") || game.shows("devScore"));

    Singleton::user().set("devMenus", true);
    playWith(game, {});
    EXPECT_EQ(game.textOf("devScore"), "Score: 0\nCompletion: 0%");
    game.swipeOnce();
    game.waitForTheBoard();
    EXPECT_THAT(game.textOf("devScore"),
                testing::StartsWith("Score: " + std::to_string(game.board().score())));

    game.tap("Dev Tool");
    EXPECT_FALSE(game.shows("2 Star Win"));
    game.press("Restart");
    game.waitForTheBoard();
    EXPECT_EQ(game.board().matchManager().move(), 0);
    game.press("Dev Tool");
    game.press("Win");
    EXPECT_TRUE(game.board().matchManager().complete());
    EXPECT_EQ(Singleton::user().tutorialLevelCompleted(), 12);
}

TEST(LevelDevTools, each_shortcut_does_what_its_entry_says) {
    Player game(withComforts("{}"));
    const auto after = [&](char key, const std::function<bool()>& result) {
        playWith(game, {});
        game.runtime().input().keyDown({.key = rt::Key(key), .control = true});
        EXPECT_TRUE(game.waitUntil(result, 10)) << key;
    };
    game.toHub(12);
    Singleton::user().set("devMenus", true);
    const auto match = []() -> MatchManager& { return Player::board().matchManager(); };
    playWith(game, {});
    game.press(rt::Key::Up);
    EXPECT_EQ(game.board().getShuffles(), 1);
    after('c', [&] { return game.board().freeMove; });
    after('c', [&] { return !game.board().freeMove; });
    after('5', [&] { return match().complete() && game.board().getStars() == 2; });
    after('3', [&] { return match().complete(); });
    after('2', [&] { return !match().playing() && !match().complete(); });
    after('e', [] { return !GameMainScreen::instance(); });
}

TEST(LevelDevTools, the_automated_player_plays_a_level_and_shows_its_result) {
    Player game;
    game.toHub(12);
    Singleton::sessionFlags().aiMode = true;
    test::bus().send(START_GAME, {*BootstrapConfig::getLevelDictionary().find(1)});
    EXPECT_TRUE(game.waitUntil([&] { return game.showsText("1 WON"); }, Player::A_LONG_LEVEL));
}

TEST(LevelDevTools, a_batch_counts_its_games_in_place_of_a_board) {
    Player game;
    game.toHub(12);
    SessionFlagsVO& session = Singleton::sessionFlags();
    session.aiMode = session.aiManyMode = true;
    session.aiManyAmount = 30;
    test::bus().send(START_GAME, {*BootstrapConfig::getLevelDictionary().find(2)});
    ASSERT_TRUE(game.waitUntil([&] { return game.showsText(" of 3)"); }));
    EXPECT_TRUE(game.showsText("AI is playing level 2"));
    EXPECT_FALSE(game.shows("board"));
    game.tap("cancelAI");
    EXPECT_TRUE(game.waitFor("doneBtn"));
    EXPECT_TRUE(game.showsText("Level 2"));
    EXPECT_FALSE(game.shows("cancelAI"));
}

}  // namespace
