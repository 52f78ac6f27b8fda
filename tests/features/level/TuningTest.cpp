// Covers BetaDistribution, PIDManager, PIDModeModules and DynamicTuningService.
#include "board/definitions/LevelDef.h"
#include "board/objectives/boss/BossBattleManager.h"
#include "data/formats/Json.h"
#include "features/level/round/BoardService.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/level/tuning/DTSClient.h"
#include "features/level/tuning/EveryoneHardManager.h"
#include "features/level/tuning/HMPIDController.h"
#include "services/bus/BoardEventType.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/ModeLevels.h"
#include "support/Player.h"
#include "support/Services.h"
#include "support/TestBoard.h"
#include "support/TestServer.h"

namespace {

using namespace game;
using rt::parseJson, rt::Value;

TEST(Tuning, the_control_law_and_its_limits) {
    PIDController law({parseJson(R"({"kp": 2, "ki": 0.5, "kd": 0.1, "dt": 0.1, "max": 1, "min": -1})"), {}});
    EXPECT_NEAR(law.calculate(0.1, 0), 0.305, 1e-9);
    EXPECT_NEAR(law.calculate(0.2, 0), 0.515, 1e-9);
    EXPECT_EQ(law.calculate(0, 0.5), -1);
    law.reset();
    EXPECT_NEAR(law.calculate(0.1, 0), 0.305, 1e-9);
    EXPECT_EQ(law.calculate(1, 0), 1);
}

TEST(Tuning, the_curve_rises_early_evenly_or_late) {
    rt::Random random(1);
    for (const auto& [alpha, beta, half] : {std::tuple{1., 1., 0.5}, {2, 5, 0.89}, {5, 2, 0.11}, {0, 0, 0}}) {
        const BetaDistributionProgressionCurve curve(alpha, beta, random);
        EXPECT_NEAR(curve.evaluateMoves(10, 20), half, 0.04) << alpha;
        EXPECT_EQ(curve.evaluateMoves(0, 0), 0);
        EXPECT_EQ(curve.evaluateMoves(30, 20), alpha > 0);
    }
}

TEST(Tuning, a_level_has_its_own_difficulty_or_the_base_and_a_save_loses_nothing) {
    const Value document = parseJson(R"({"minWeightPercentage": 0.4, "objectives": {"red": {}},
        "levelRanges": [{"minLevel": 5, "maxLevel": 9}], "baseLevel": "normal", "levels": {"6": "hard"},
        "difficulties": {"normal": {"kp": 1}, "hard": {"kp": 3, "objectives": {"bee": {"kp": 7}, "seed": {}}}}})");
    const auto first = rt::readRecord<PIDConfigVO>(document);
    EXPECT_FALSE(first.toJSONObject()["difficulties"]["normal"].has("objectives"));
    for (const PIDConfigVO& config : {first, rt::readRecord<PIDConfigVO>(first.toJSONObject())}) {
        EXPECT_EQ(config.minWeightPercentage, 0.4);
        EXPECT_EQ(config.getLevel(9)->difficulty, "normal");
        EXPECT_FALSE(config.getLevel(10));
        EXPECT_EQ(config.getLevel(10, true)->getObjective("red")->kp, 1);
        const PIDLevelDef& hard = *config.getLevel(6);
        ASSERT_EQ(hard.objectives.size(), 3);
        EXPECT_EQ(hard.getObjective("seed")->kp, 3);
        EXPECT_EQ(PIDLevelDef(hard.toJSONObject(), "hard").getObjective("red")->kp, 7);
    }
}

// HMPIDController compares the player's progress with a curve. A player who is behind the curve gets more of
// what the goals ask for. The default curve of these tests demands that every goal is complete after the
// first move. From then on, what a goal asks for has this spawn weight:
// original weight x (1 + kp x (1 - completed share of the goal)).
class Steering : public testing::Test {
protected:
    void play(const Value& record, std::string_view settings = "{}") {
        Value config = parseJson(R"({"enabled": true, "maxWeightPercentage": 3, "baseLevel": "a",
            "objectives": {"red": {}, "green": {}, "spawner_red": {}, "bee": {}},
            "difficulties": {"a": {"alpha": 0.05, "beta": 500, "max": 2, "min": -4, "kp": 1,
                                   "pidTargetCompletionFraction": 1}}})");
        const Value changes = parseJson(settings);
        for (const auto& [key, value] : changes.members()) config.set(key, value);
        level = readLevel(record);
        tuning = rt::make<HMPIDController>(
            level, board, std::make_shared<PIDConfigVO>(rt::readRecord<PIDConfigVO>(config)));
        game.loadLevel(LevelPlan::of(level, test::boardConfig()));
        board.start();
        board.advanceTime();
    }
    void move() {
        ASSERT_TRUE(board.swipe(board.boardMoveMaker().getValidMoves()[0]));
        board.advanceTime();
    }
    void settle() { test::bus().send(GameLoopEvent::BOARD_READY); }
    double weightOf(Color color) { return board.spawning.colors.weightOf(color); }

    static Value orders() {
        return test::bossLevel()
            .set("mode", "order_fulfillment")
            .set("colors", parseJson(R"({"red": 10, "green": 8, "blue": 8, "yellow": 8, "purple": 8})"))
            .set("spawn_table", parseJson(R"([{"type": "bee", "percent": 0.01}])"))
            .set("goals",
                 parseJson(
                     R"([{"type": "customer", "object_type": "match_object", "color": "red", "value": 400},
                                        {"type": "customer", "object_type": "honey", "value": 40}])"));
    }

    test::Services ground;
    GameController game;
    Board& board = game.board();
    LevelDef level;
    rt::Ref<HMPIDController> tuning;
};

TEST_F(Steering, what_is_ordered_spawns_more_often_for_who_is_behind_until_the_reset) {
    play(orders());
    settle();
    EXPECT_EQ(weightOf(Color::RED), 10);

    move();
    board.goals[0].current = 200;
    board.goals[1].current = 10;
    settle();
    EXPECT_NEAR(weightOf(Color::RED), 15, 1e-9);
    EXPECT_EQ(weightOf(Color::GREEN), 8);  // no customer has ordered it
    EXPECT_NEAR(board.spawning.spawn_table[0].percent, 0.0175, 1e-9);
    EXPECT_EQ(tuning->getValues()["red"], parseJson(R"({"original": 10, "change": 15})"));

    tuning->applyServerValues(
        {.pidBetaDistAlpha = -1, .pidTargetCompletionFraction = std::nan(""), .pidKp = 2});
    settle();
    EXPECT_NEAR(weightOf(Color::RED), 20, 1e-9);
    tuning->applyServerValues({.pidTargetCompletionFraction = 0.6, .pidKp = -1});
    settle();
    EXPECT_NEAR(weightOf(Color::RED), 12, 1e-9);
    tuning->reset();
    EXPECT_EQ(weightOf(Color::RED), 10);
    EXPECT_EQ(board.spawning.spawn_table[0].percent, 0.01);
}

TEST_F(Steering, who_is_ahead_gets_less_but_never_less_than_nothing) {
    for (const auto& [settings, share] :
         {std::pair{"{}", 0.0}, {R"({"helpOnly": true})", 0.01}, {R"({"enabled": false})", 0.01}}) {
        play(orders(), settings);
        move();
        board.goals[1].current = 160;
        settle();
        EXPECT_EQ(board.spawning.spawn_table[0].percent, share) << settings;
    }
}

TEST_F(Steering, the_refill_draws_from_the_tuned_weights) {
    test::TestBoard small("grb/rgr");
    small.randomRefill("rgb").start();
    small->spawning.colors = {};
    small->spawning.colors.set(Color::YELLOW, 1);
    small.hit(0, 1).becomes("yrb/rgr");
}

TEST_F(Steering, a_duel_and_a_chase_are_measured_by_their_own_progress) {
    for (Value record : {test::bossLevel(), test::runnerLevel()}) {
        play(record.set("colors", orders()["colors"]));
        move();
        settle();
        const auto* boss = dynamic_cast<BossBattleManager*>(game.objectiveManager());
        double tiles = 0;
        for (const Value& goal : level.goals) tiles += goal["value"].toInt();
        const double done = boss ? boss->userControlledTiles() / tiles
                                 : game.objectiveManager()->calculateGoalsRemainingRatio();
        EXPECT_NEAR(weightOf(Color::RED), 20 - 10 * done, 1e-9) << level.mode;
        EXPECT_EQ(weightOf(Color::PURPLE), 8);
    }
}

// This test's curve demands progress only near its end. `extraMoves` shortens the curve to one move, and the
// moves that the duel awards make it longer again. So after one move the player is ahead of the curve, and
// red fruit spawns less often.
TEST_F(Steering, the_moves_that_a_duel_awards_put_off_the_end_of_its_curve) {
    const Value duel = test::bossLevel().set("colors", orders()["colors"]);
    Value settings =
        parseJson(R"({"difficulties": {"a": {"alpha": 500, "beta": 100, "max": 2, "min": -4, "kp": 1,
                                                          "pidTargetCompletionFraction": 1}}})");
    play(duel, rt::toJson(settings.set("extraMoves", 1 - readLevel(duel).moves())));
    move();
    settle();
    EXPECT_LT(weightOf(Color::RED), 10);
}

TEST_F(Steering, a_spawner_s_top_colour_follows_its_own_weight) {
    Value record = orders().set("mode", "collect_target").set("spawn_table", Value::array());
    const int spawner = int(record["object_db"].size());
    record.set("object_db",
               Value(record["object_db"]).add(parseJson(R"({"type": "spawner", "data": {"name": "left"}})")));
    record.set({"layers", std::to_string(test::boardConfig()->definition("spawner")->boardLayer), "0_6"},
               spawner);
    play(record.set("spawners", parseJson(R"({"left": {"colors": {"red": 4, "blue": 4, "green": 4}}})")));
    move();
    board.goals[1].current = 20;
    settle();
    ASSERT_EQ(board.spawnerRules.size(), 1);
    EXPECT_NEAR(board.spawnerRules[0].colors.weightOf(Color::RED), 6, 1e-9);
    EXPECT_EQ(board.spawnerRules[0].colors.weightOf(Color::GREEN), 4);
}

TEST(Tuning, a_new_world_is_harder_for_a_while) {
    test::Services ground;
    Singleton::bootstrapConfig().store("EveryoneHardConfig",
                                       parseJson(R"({"enabled": true, "starting_level": 3,
        "levels_to_exclude": [7], "difficulties_to_exclude": [5], "stages": [
        {"duration": 10000, "global_moves_to_reduce": 2, "moves_by_level": {"5": 9}},
        {"duration": 20000, "moves_by_level": {"5": 3}}]})"));
    User& user = Singleton::user();
    const auto reduction = [&](int unlocked, int id, int difficulty = 0) {
        user.devMenuSetUnlockLevelId(unlocked);
        LevelDef level;
        level.numericId = id;
        level.difficulty = difficulty;
        return BoardService::instance().optionsFor(level).movesToReduce;
    };
    EXPECT_EQ(reduction(5, 5), 0);  // the player has not entered a new world

    user.setLastUnlockedWorldTimestamp(rt::now() / 1000);
    EXPECT_EQ(reduction(3, 3), 2);
    const rt::Value on = BootstrapConfig::getConfig("EveryoneHardConfig");
    Singleton::bootstrapConfig().store("EveryoneHardConfig", rt::Value(on).set("enabled", false));
    EXPECT_EQ(reduction(3, 3), 0);
    Singleton::bootstrapConfig().store("EveryoneHardConfig", on);
    EXPECT_EQ(reduction(2, 2) + reduction(7, 7) + reduction(5, 5, 5) + reduction(6, 5), 0);
    ground.wait(25);
    EXPECT_EQ(reduction(5, 5), 3);
    EXPECT_EQ(reduction(6, 6), 0);
    Singleton::bootstrapConfig().store("DtsConfig", parseJson(R"({"dtsEnabled": true})"));
    EXPECT_EQ(reduction(5, 5), 0);
    ground.wait(6);
    EXPECT_FALSE(Singleton::everyoneHardManager().getCurrentStage());
}

const Value SERVICE_ON = parseJson(R"({"dtsEnabled": true, "dtsDomain": "https://hollowmere.example/",
    "dtsPath": "tuning", "dtsTimeoutMS": 300, "enabledFunctions": ["f"],
    "functionSpecificConfigs": {"f": {"enabledLevelFunctions": [[3, 5], [7, 9]]}}})");

TEST(TuningService, only_its_own_answers_are_cached_each_in_its_slot) {
    test::Services ground;
    ground.server().content("tuning", R"({"f": {"levels": {"3": {"moves": 9}}}, "f1": {}})");
    const auto service =
        rt::make<DefaultDynamicTuningService>("game", DtsConfig::createConfig(SERVICE_ON), "", "");
    const auto ask = [&](const char* function, const char* slot) {
        std::vector<FunctionResponse> answers;
        const Value values = parseJson(R"({"levelIndex": "3", "moves": "20"})");
        const FunctionRequest request{
            function, [&](const auto& r) { answers.push_back(r); }, values, values, true, slot};
        service->requestFunctionEvaluation(request);
        ground.wait(1);
        EXPECT_EQ(answers.size(), 1);
        const FunctionResponse answer = service->tryGetValueFromResponseCache(request);
        return answer.AnalyticsObject["returnMethod"].toString().append(
            answer.returnValue["moves"].toString());
    };
    ground.server().trouble("tuning", test::Late{500});
    EXPECT_EQ(ask("f", "12"), "DEFAULT20");
    EXPECT_EQ(ask("f", "12"), "SERVICE9");
    EXPECT_EQ(ask("f", "12"), "CACHE9");
    EXPECT_EQ(ask("f1", "2"), "DEFAULT20");
    EXPECT_EQ(ground.server().requests("tuning").size(), 2);
    ground.server().content("tuning", "{}");
    EXPECT_EQ(ask("f", "13"), "DEFAULT20") << "the service has no such function";
}

TEST(TuningService, is_asked_online_for_the_levels_of_the_first_range) {
    test::Services ground;
    DtsConfigVO config{DtsConfig::createConfig(SERVICE_ON)};
    for (const auto& [level, online, asked] :
         {std::tuple{2, true, 0}, {3, true, 1}, {4, true, 1}, {5, true, 0}, {8, true, 0}, {3, false, 0}}) {
        Singleton::setNetworkAvailable(online);
        test::Recorder ear(NotificationType::DTS_RESPONSE_RECEIVED);
        const auto client = rt::make<DTSClient>(test::bus(), config);
        client->roundStart(level, 20, {});
        ground.wait(1);
        EXPECT_EQ(ear.heard.size(), asked) << level;
    }
    EXPECT_EQ(ground.server().requests("tuning")[0].body["identifiers"]["gameId"], "hollow-mere");
}

GameMainScreen& levelScreen(test::Player& player) {
    rt::DisplayObject* object = player.find("movesLeft");
    while (!dynamic_cast<GameMainScreen*>(object)) object = object->parent();
    return static_cast<GameMainScreen&>(*object);
}

TEST(TuningService, changes_a_round_unless_it_is_silent_or_talks_nonsense) {
    struct Case {
        const char* values;
        std::optional<test::Trouble> trouble;
        int moves;
        double kp;
    };
    test::Player player(
        {.documents = {{"DtsConfig", SERVICE_ON}, {"PIDConfig", parseJson(R"({"enabled": true})")}}});
    player.toHub(4);
    BootstrapConfig::getLevelDictionary().find(3)->setMoves(20);
    for (const Case& each : {Case{R"({"moveCountInt": 31, "pidKp": 0})", {}, 31, 0},
                             {R"({"moveCountInt": -4, "pidKp": "lots", "pidBetaDistAlpha": 0})", {}, 20, 1},
                             {R"({"moveCountInt": 31, "surprise": 1})", {}, 20, 1},
                             {R"({"moveCountInt": 31})", test::Garbled{"{\"responses\": ["}, 20, 1},
                             {R"({"moveCountInt": 31})", test::Silent{}, 20, 1}}) {
        player.server().content("tuning",
                                std::string(R"({"f": {"levels": {"3": )").append(each.values).append("}}}"));
        if (each.trouble) player.server().trouble("tuning", *each.trouble);
        player.toLevel(3);
        player.waitForTheBoard();
        const HMPIDController& tuning = levelScreen(player).tuning();
        EXPECT_EQ(player.textOf("movesLeft"), std::to_string(each.moves)) << each.values;
        EXPECT_EQ(tuning.pidLevelDef().firstObjective().kp, each.kp) << each.values;
        EXPECT_EQ(tuning.pidLevelDef().firstObjective().dt, 1.0 / (each.moves + 5));
        EXPECT_EQ(tuning.pidLevelDef().alpha, 1);
        EXPECT_TRUE(tuning.serverCall);
    }

    player.swipeOnce();
    player.waitForTheBoard();
    EXPECT_GT(levelScreen(player).tuning().getValues().size(), 1);
}

}  // namespace
