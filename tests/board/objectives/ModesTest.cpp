#include "board/objectives/boss/BossBattleManager.h"
#include "board/objectives/fire/KitchenFireObjectiveManager.h"
#include "board/objectives/runner/KRZDManager.h"
#include "support/TestBoard.h"

namespace test {
namespace {

using namespace game;

// ---- the boss ----

struct Duel {
    explicit Duel(std::string_view picture, std::string_view tiles, std::string_view goals) : level(picture) {
        level.where('B', "controllable_tile", {}, "boss").where('U', "controllable_tile", {}, "user");
        level.where('S', "shield").tiles(tiles).set("mode", R"("boss_battle")").set("goals", goals);
    }
    BossBattleManager& boss() { return static_cast<BossBattleManager&>(level->objectiveManager()); }

    TestBoard level;
};

constexpr const char* OUT_OF_REACH = R"([{"type": "boss", "value": 99}])";

TEST(Boss, keeps_an_announced_attack_for_the_next_real_move) {
    Duel duel("ypop/opyo/pyop/rrbr", "..../..../..../BBBU", OUT_OF_REACH);
    duel.level.set("movesToTrigger", "1").set("breakerToApply", R"("scatter")").set("numberOfBreakers", "99");
    duel.level.swap(3, 0, Left);
    EXPECT_EQ(duel.boss().userControlledTiles(), 4);
    EXPECT_TRUE(duel.boss().attackNextTurn());

    duel.level.swap(2, 0, Right).hit(0, 3);  // neither a swap that is taken back nor a booster sets it off
    EXPECT_EQ(duel.boss().userControlledTiles(), 4);
    EXPECT_TRUE(duel.boss().attackNextTurn());
}

TEST(Boss, attacks_in_his_own_way_and_scores_nothing_for_the_player) {
    const std::tuple<const char*, const char*, int> ATTACKS[]{
        {"\"column\"", "1", 3},  {"\"column\"", "2", 9},  {"\"row\"", "0", 4}, {"\"2x2\"", "1", 4},
        {"\"scatter\"", "5", 5}, {"\"scatter\"", "0", 0}, {"\"\"", "1", 0}};
    for (const auto& [kind, size, tilesLost] : ATTACKS) {
        SCOPED_TRACE(std::string(kind) + size);
        Duel duel("ggyg/rrbr/ypop", "UUUU/UUUU/UUUU", OUT_OF_REACH);
        duel.level.set("movesToTrigger", "1").set("breakerToApply", kind).set("numberOfBreakers", size);
        duel.level.refill("oypobo").swap(3, 2, Left);
        const int scoreOfAMove = duel.level->score();
        EXPECT_EQ(duel.boss().userControlledTiles(), 12);

        duel.level.swap(3, 1, Left);
        EXPECT_EQ(12 - duel.boss().userControlledTiles(), tilesLost);
        EXPECT_EQ(duel.level->score(), 2 * scoreOfAMove);
        EXPECT_EQ(duel.level->matchManager().move(), 2);
        EXPECT_TRUE(duel.level->interactable() && duel.boss().canScore());
    }
}

TEST(Boss, is_stunned_by_a_match_of_four_and_forgets_his_attack) {
    Duel duel("ggygo/bbpbb/rrgrr/yoryo", "...../...../...../U....", OUT_OF_REACH);
    duel.level.set("movesToTrigger", "1").set("breakerToApply", R"("scatter")").set("numberOfBreakers", "99");
    duel.level.swap(3, 3, Left);
    ASSERT_TRUE(duel.boss().attackNextTurn());
    duel.level.swap(2, 0, Up);
    EXPECT_FALSE(duel.boss().attackNextTurn());
    EXPECT_EQ(duel.boss().userControlledTiles(), 1);
}

TEST(Boss, a_shield_takes_the_hit_for_its_tile) {
    Duel duel("rrbr", "BBBB", OUT_OF_REACH);
    duel.level.tiles(".S..").swap(3, 0, Left);
    EXPECT_EQ(duel.boss().userControlledTiles(), 2);
}

TEST(Boss, a_knockout_gives_moves_and_the_tiles_back_and_the_last_one_wins) {
    Duel duel("ggyp/rrbr", "..../BBBU", R"([{"value": 4, "moves_to_award": 5}, {"value": 3}])");
    duel.level.moves(1).swap(3, 0, Left);
    EXPECT_EQ(duel.boss().knockouts(), 1);
    EXPECT_EQ(duel.boss().userControlledTiles(), 1);
    EXPECT_EQ(duel.level->matchManager().moveLeft(), 5);
    EXPECT_EQ(duel.boss().calculateGoalsRemainingRatio(), 0.666);
    ASSERT_TRUE(duel.level->interactable());

    duel.level.hit(0, 0).hit(1, 0);
    EXPECT_TRUE(duel.level->matchManager().complete());
}

TEST(Boss, the_player_of_the_game_goes_for_tiles_that_it_lacks) {
    for (const auto& [tiles, row] : {std::pair{"BBBB/UUUU", 1}, std::pair{"UUUU/BBBB", 0}}) {
        Duel duel("ggyg/rrbr", tiles, OUT_OF_REACH);
        rt::Random chance;
        EXPECT_EQ(duel.level->boardMoveMaker().getAIMove(chance)->from.y, row);
    }
}

// ---- the kitchen ----

int countOf(TestBoard& level, rt::Name type, int layer = Layer::PIECES) {
    return int(std::ranges::count(level->objects(layer), type, &GameObject::type));
}

TEST(Kitchen, each_extinguisher_puts_out_one_fire_and_the_last_fire_wins) {
    for (const auto& [picture, firesLeft] : {std::pair{"EEyE/FFFF", 1}, {"EEyE/FFF~", 0}, {"EEyE/F~~~", 0}}) {
        TestBoard level(picture);
        level.where('E', "extinguisher", "red")
            .where('F', "fire")
            .set("mode", R"("kitchen_fire")")
            .goal("fire", 1);
        level.swap(3, 1, Left);
        EXPECT_EQ(countOf(level, "fire"), firesLeft) << picture;
        EXPECT_EQ(level->matchManager().complete(), firesLeft == 0) << picture;
    }
}

// ---- the runner ----

struct Chase {
    Chase(std::string_view grease, const std::string& goals) : level("ypopy/opypo/ggygb/rrbrb") {
        level.where('G', "grease", {}, 0).where('H', "grease", {}, 2).where('K', "skidder", {}, "2x2");
        level.tiles(grease).tiles("K..../...../...../.....").set("mode", R"("krzd")").set("goals", goals);
        level.refill("oyobpbypoypbopyb");
    }
    const GameObject* runner() {
        return static_cast<KRZDManager&>(level->objectiveManager()).getSkidderRef();
    }
    void catchHim() { level.hit(0, 3).hit(0, 2).hit(1, 2); }

    TestBoard level;
};

TEST(Runner, shows_his_head_is_caught_and_hides_where_the_grease_is_thickest) {
    Chase chase("GG.../GG.../...HH/.GGHH", R"([{"object_type": "skidder", "value": 2}])");
    EXPECT_TRUE(chase.level.at(1, 3).is("skidder_head"));
    EXPECT_FALSE(chase.level->getObject({1, 3}, Layer::OBSTRUCTIONS));

    chase.catchHim();
    EXPECT_EQ(chase.level->goals[0].current, 1);
    ASSERT_TRUE(chase.runner());
    EXPECT_EQ(chase.runner()->cell(), (Cell{3, 1}));
    EXPECT_TRUE(chase.level.at(4, 1).is("skidder_head"));
    EXPECT_EQ(countOf(chase.level, "skidder_head"), 1);
    EXPECT_TRUE(chase.level->interactable());
}

TEST(Runner, a_completed_goal_floods_the_board_in_its_own_way) {
    Chase chase("GG.../GG.../...../G....",
                R"([{"object_type": "skidder", "value": 1, "percent_to_flood": 100, "layer_to_flood": 1},
                                               {"object_type": "skidder", "value": 1}])");
    chase.catchHim();
    EXPECT_EQ(countOf(chase.level, "grease", Layer::OBSTRUCTIONS), 19);  // all but the head's cell
    EXPECT_EQ(chase.level.at(0, 0, Layer::OBSTRUCTIONS).layerCount(), 2);
    EXPECT_EQ(chase.level.at(4, 3, Layer::OBSTRUCTIONS).layerCount(), 1);
}

TEST(Runner, runs_away_when_left_alone_unless_the_moves_are_running_out) {
    for (const auto& [moves, runs] : {std::pair{7, true}, {6, false}}) {
        Chase chase("GG.../GG.../...HH/...HH",
                    R"([{"object_type": "skidder", "value": 1, "moves_till_run": 1}])");
        chase.level.moves(moves).swap(3, 0, Left);
        ASSERT_TRUE(chase.runner());
        EXPECT_EQ(chase.runner()->cell() != (Cell{0, 3}), runs) << moves;
        EXPECT_EQ(chase.level->goals[0].current, 0);
    }
}

TEST(Runner, a_swarm_of_grease_that_never_covers_him_comes_to_an_end) {
    Chase chase("GG.../GG.../...../.....", R"([{"object_type": "skidder", "value": 2}])");
    chase.level.features({.krzdGreaseSwarm = true});
    chase.catchHim();
    EXPECT_TRUE(chase.level->matchManager().complete());  // with nothing to hide under
}

}  // namespace
}  // namespace test
