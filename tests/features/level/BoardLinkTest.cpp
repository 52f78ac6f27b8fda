// Covers RoundLedger, BoardAnnouncer and TransMachineRemote.
#include "features/level/round/BoardLink.h"
#include "data/formats/Json.h"
#include "features/level/boosters/BoosterManager.h"
#include "features/level/round/BoardService.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/NotificationType.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/LifeManager.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "support/Services.h"
#include "support/TestBoard.h"
#include "support/Tutorials.h"

namespace test {
namespace {

using namespace game;

// A level screen without graphics. Its level has two possible moves, and the lower one gives a customer three
// red fruits.
class Linked : public testing::Test {
protected:
    Linked() {
        lives.init(5, 10, 1800);
        screen->everyFrame([this](double seconds) { game.advanceTime(seconds); });
        screen->on(*link, BoardLink::END_SLIDER,
                   [this](const EndSlider& slider) { sliders.push_back(slider.type); });
    }

    void begin(int redOrdered, int moves) {
        TestBoard drawn("bybb/####/rgrr");
        drawn.randomRefill("po")
            .refill("popop")
            .goal("match_object", redOrdered, "red")
            .moves(moves)
            .set("numericId", "1");
        link->loadLevel(readLevel(drawn.level()), {.ceremonies = true, .shuffles = false});
        link->start();
        services.wait(2);
    }

    void swapInRow(int y) {
        EXPECT_TRUE(game.swipe({0, y}, Right));
        services.wait(0.1);
    }

    Services services;
    LifeManager& lives = Singleton::lifeManager();
    GameController& game = Singleton::gameController();
    rt::Ref<BoardLink> link = rt::make<BoardLink>();
    rt::Ref<Probe> screen = rt::make<Probe>();
    std::vector<std::string> sliders;
};

TEST_F(Linked, a_win_gives_the_heart_back_and_is_kept_before_it_is_celebrated) {
    begin(3, 10);
    EXPECT_EQ(lives.numLife(), 5);
    swapInRow(2);
    EXPECT_EQ(lives.numLife(), 4);
    swapInRow(0);
    EXPECT_EQ(lives.numLife(), 5);
    EXPECT_EQ(Singleton::user().savedUnlockedLevelId(), 2);
    EXPECT_GT(Singleton::user().getLevelScore(1), 0);

    game.matchManager().setObjectiveViewCleared();
    services.wait(0.1);
    bus().send(NotificationType::END_GAME_ANIMATION_COMPLETE);
    services.wait(0.1);
    game.matchManager().skipFanfare();
    EXPECT_THAT(sliders, testing::ElementsAre("win"));
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 2);
    EXPECT_EQ(Singleton::user().getLevelScore(1), game.board().score());
    EXPECT_FALSE(Singleton::user().wonLastTwoLevels());
    EXPECT_EQ(Singleton::localPersist().localData().winStreak, 1);
}

TEST_F(Linked, a_win_without_a_move_gives_no_heart_and_no_streak) {
    lives.setNumLife(3);
    begin(3, 10);
    game.matchManager().forceWin();
    EXPECT_EQ(lives.numLife(), 3);
    EXPECT_EQ(Singleton::localPersist().localData().winStreak, 0);
}

TEST_F(Linked, the_games_own_player_spends_no_heart) {
    Singleton::sessionFlags().aiMode = true;
    begin(9, 5);
    swapInRow(2);
    EXPECT_EQ(lives.numLife(), 5);
}

TEST_F(Linked, stars_go_by_the_attempt_whatever_the_score) {
    Singleton::user().advanceToNextLevel(1);
    const LevelDef level =
        readLevel(board("rgrr").randomRefill().set("numericId", "2").set("scores", "[1, 2, 3]").level());
    for (const int stars : {3, 2, 1, 1}) {
        link->loadLevel(level);
        EXPECT_EQ(game.board().getStars(), stars);
        link->start();
        EXPECT_EQ(game.board().getStars(), stars);
    }
}

TEST_F(Linked, a_win_that_is_forced_in_a_trial_leaves_at_once_and_unlocks_nothing) {
    int exits = 0;
    screen->on(bus(), NotificationType::EXIT_GAME, [&] { ++exits; });
    Singleton::sessionFlags().levelFastTest = true;
    begin(3, 10);
    game.matchManager().forceWin();
    services.wait(0.1);
    EXPECT_EQ(exits, 1);
    EXPECT_TRUE(sliders.empty());
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 1);
    EXPECT_LT(Singleton::user().savedUnlockedLevelId(), 2);

    begin(3, 10);
    game.matchManager().forceFanfare();
    bus().send(NotificationType::END_GAME_ANIMATION_COMPLETE);
    services.wait(0.1);
    EXPECT_THAT(sliders, testing::ElementsAre("win")) << "a forced fanfare ends as any win does";
}

TEST_F(Linked, a_tutorial_lets_through_only_the_swipe_that_it_shows) {
    begin(3, 10);
    beginTutorial({R"(showOverlay -type board -objects ["0_0","1_0"])"});
    EXPECT_FALSE(game.swipe({0, 2}, Right));
    EXPECT_TRUE(game.swipe({0, 0}, Right));
}

TEST_F(Linked, a_player_who_holds_a_booster_cannot_swap) {
    begin(3, 10);
    auto& boosters = Singleton::service<BoosterManager>();
    boosters.start("single_block_breaker");
    EXPECT_FALSE(game.swipe({0, 0}, Right));
    game.tap({0, 0});
    game.tap({1, 0});
    EXPECT_TRUE(game.board().interactable());
    boosters.cancel();
    EXPECT_TRUE(game.swipe({0, 0}, Right));
}

TEST_F(Linked, an_uncovered_target_is_announced_once) {
    int revealed = 0;
    screen->on(bus(), BoardEventType::COLLECT_TARGET_REVEALED, [&] { ++revealed; });
    LevelDef level = readLevel(board("rgrr")
                                   .tiles("..T.")
                                   .tiles("..II")
                                   .where('T', "target", {}, "2x1")
                                   .where('I', "obstruction", {}, 0)
                                   .randomRefill("po")
                                   .refill("pop")
                                   .level());
    link->loadLevel(level, {.shuffles = false});
    link->start();
    services.wait(0.1);
    swapInRow(0);
    EXPECT_EQ(revealed, 1);
}

TEST_F(Linked, the_help_for_a_stuck_player_follows_the_attempts_up_to_the_last_entry) {
    Singleton::bootstrapConfig().store(
        ConfigsNames::LEVEL_UNSTICKER_CONFIG,
        rt::parseJson(R"({"0": {"progress_curve_scaler": 1.5}, "1": {"progress_curve_scaler": 2}})"));
    Singleton::user().advanceToNextLevel(1);
    const LevelDef level = readLevel(board("rgrr").randomRefill().set("numericId", "2").level());
    for (const double expected : {1.0, 1.5, 2.0, 2.0}) {
        link->loadLevel(level);
        EXPECT_EQ(BoardService::instance().GetActualModifier(), expected);
        link->start();
    }
}

TEST_F(Linked, the_scoreboard_counts_the_bonus_down_star_by_star) {
    std::vector<int> shown;
    begin(3, 4);
    swapInRow(0);
    screen->on(bus(), BoardEventType::MOVE, [&](int movesLeft) { shown.push_back(movesLeft); });
    game.matchManager().setObjectiveViewCleared();
    services.wait(0.25);
    EXPECT_THAT(shown, testing::ElementsAre(2));
    services.wait(0.5);
    EXPECT_THAT(shown, testing::ElementsAre(2, 1, 0));
}

TEST_F(Linked, an_unseen_game_reports_its_result_and_leaves_the_player_alone) {
    rt::Value result;
    screen->on(bus(), BoardEventType::AI_FINISHED_ONE_GAME,
               [&](const rt::Value& record) { result = record; });
    BoardService::instance().aiPlayOneGame(
        readLevel(board("rgrr").randomRefill().goal("match_object", 3, "red").moves(4).level()));
    EXPECT_EQ(result["movesLeft"], 3);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 1);
}

TEST_F(Linked, autoplay_makes_a_move_a_second) {
    link->setAutoplay(true);
    begin(9, 2);
    services.wait(0.3);
    EXPECT_EQ(game.matchManager().move(), 2);
}

TEST_F(Linked, a_lesson_makes_the_machine_throw_and_is_shown_where_the_molecule_landed) {
    TestBoard drawn("Mybb/####/rgrr");
    drawn.randomRefill("po");
    drawn.whereRecord('M', R"({"type": "trans_machine", "data": {"fireMolecule": 9}})");
    link->loadLevel(readLevel(drawn.level()), {.ceremonies = true, .shuffles = false});
    link->start();
    services.wait(2);
    std::vector<rt::Value> overlays;
    screen->on(Singleton::gameCommandDispatcher(), GameCommandEvent{"showOverlay"},
               [&](const GameCommand& command) { overlays.push_back(command.param["objects"]); });

    bus().send(NotificationType::EDITOR_UPDATE_ALL_TRANS_MACHINES, rt::Value::object({{"fireMolecule", 2}}));
    bus().send(NotificationType::TRANS_MACHINE_FIRE_MOLECULE_FTUE, rt::Value());
    EXPECT_THAT(overlays, testing::IsEmpty());
    bus().send(NotificationType::TRANS_MACHINE_FIRE_MOLECULE_FTUE, rt::Value());
    std::vector<rt::Value> charged;
    for (const GameObject* piece : game.board().objects())
        if (piece->hasComponentOfType(ComponentType::MOLECULE))
            charged.push_back(rt::Value::array({piece->cell().position()}));
    EXPECT_EQ(charged.size(), 1u);
    EXPECT_EQ(overlays, charged);
}

}  // namespace
}  // namespace test
