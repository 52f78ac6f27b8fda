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

    // Neither a swap that is taken back nor a booster starts the attack.
    duel.level.swap(2, 0, Right).hit(0, 3);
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

TEST(Boss, is_not_stunned_by_two_special_pieces_swapped_into_each_other) {
    Duel duel("ggyg/oypo/-|by", "..../..../U...", OUT_OF_REACH);
    duel.level.set("movesToTrigger", "1").swap(0, 0, Right);
    EXPECT_TRUE(duel.boss().attackNextTurn());
}

TEST(Boss, keeps_the_settings_shut_during_the_opening_callouts) {
    Duel duel("rrbr", "BBBB", OUT_OF_REACH);
    duel.level->advanceTime(2.5);
    EXPECT_FALSE(duel.boss().settingsEnabled());
    duel.level->advanceTime(0.2);
    EXPECT_TRUE(duel.boss().settingsEnabled());
}

TEST(Boss, announces_after_every_so_many_moves_and_a_stun_starts_the_count_again) {
    const std::tuple<const char*, const char*, const char*> FIGHTS[]{
        {"2", "rrbr~/ggyg~/ppop~/bbrb~/yygy~", ".A.A."},
        {"3", "rrbr~/ggyg~/ppop~/bbrb~/yygy~", "..A.."},
        {"0", "rrbr~/ggyg~/ppop~/bbrb~/yygy~", "....."},
        {"3", "rrbr~/ggogg/ppgp~/bbrb~/yygy~", "...A"},  // the second move lines up five, which stuns him
    };
    for (const auto& [movesToTrigger, picture, announcements] : FIGHTS) {
        Duel duel(picture, "...../...../...../...../U....", OUT_OF_REACH);
        duel.level.set("movesToTrigger", movesToTrigger);
        std::string seen;
        for (int row = 4; seen.size() < std::string_view(announcements).size(); --row) {
            if (duel.level.at(4, row).matchable())
                duel.level.swap(2, row - 1, Up);
            else
                duel.level.swap(3, row, Left);
            seen += duel.boss().attackNextTurn() ? 'A' : '.';
        }
        EXPECT_EQ(seen, announcements) << picture;
        EXPECT_EQ(duel.level->matchManager().move(), std::ssize(seen));
    }
}

TEST(Boss, a_stun_by_the_opening_cascade_does_not_cost_him_his_first_turn) {
    Duel duel("..../yoyp/rrbr", "..../..../U...", OUT_OF_REACH);
    duel.level.set("movesToTrigger", "1").refill("gggg").swap(3, 0, Left);
    EXPECT_TRUE(duel.boss().attackNextTurn());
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

TEST(Boss, the_player_of_the_game_weighs_a_combination_by_its_reach) {
    for (const auto& [picture, reach] : {std::pair{"**yb/gbry", 8}, {"*@yb/gbry", 30}, {"-xyb/gbry", 5}}) {
        Duel duel(picture, "..../...U", OUT_OF_REACH);
        Board& board = *duel.level;
        const auto match =
            board.boardMatcher().getSwappedObjectsMatch(duel.level.at(0, 1), duel.level.at(1, 1));
        BossBattleAIMatchCalculator weigher(board, duel.boss(), 1.5, 1.5, 1.5);
        EXPECT_DOUBLE_EQ(weigher.getScoreOfMatch(board.goals[0], *match) -
                             weigher.AbstractAIMatchCalculator::getScoreOfMatch(board.goals[0], *match),
                         reach * 1.5)
            << picture;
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

TEST(Kitchen, no_fire_is_claimed_twice) {
    TestBoard level("FF");
    level.where('F', "fire").set("mode", R"("kitchen_fire")").goal("fire", 1);
    auto& kitchen = static_cast<KitchenFireObjectiveManager&>(level->objectiveManager());
    const GameObject* first = kitchen.getRandomFire();
    EXPECT_NE(kitchen.getRandomFire(), first);
    EXPECT_FALSE(kitchen.getRandomFire());
}

// ---- the runner ----

struct Chase {
    Chase(std::string_view grease, const std::string& goals,
          std::string_view fruit = "ypopy/opypo/ggygb/rrbrb")
        : level(fruit) {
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

TEST(Runner, comes_back_in_a_size_that_the_level_allows_and_only_where_he_can_be_caught) {
    using namespace GameObjectType;
    for (const rt::Name piece : {MATCH_OBJECT, RAINBOW, TRANS_MACHINE, COW}) {
        Chase chase("GG.HH/GG.HH/...HH/...HH", R"([{"object_type": "skidder", "value": 2}])");
        chase.level.set("data", R"([{"type": "skidders", "2x3": true, "2x2": false, "3x1": "yes"}])");
        if (piece != MATCH_OBJECT)
            chase.level->morphObject(chase.level.at(4, 1),
                                     chase.level->factory().createModel({.type = piece}));
        chase.catchHim();
        ASSERT_TRUE(chase.runner());
        EXPECT_EQ(Hideout::of(*chase.runner()).size, (Cell{2, 3}));
        EXPECT_EQ(chase.runner()->cell().x, piece == MATCH_OBJECT ? 3 : 2) << piece.text();
        EXPECT_EQ(countOf(chase.level, "skidder_head_sideways"), 1);
    }
}

TEST(Runner, does_not_stand_over_a_cell_that_nothing_can_fall_into) {
    Chase chase("GG.../GG.../...HH/...HH", R"([{"object_type": "skidder", "value": 2}])");
    chase.level.tiles("...../...../...../....W").where('W', "thin_wall", {}, rt::Value::array({"left"}));
    chase.catchHim();
    ASSERT_TRUE(chase.runner());
    EXPECT_NE(Hideout::of(*chase.runner()).headCell(), (Cell{4, 1}));
}

TEST(Runner, moves_a_special_piece_aside_for_his_head) {
    Chase chase("GG.../GG.../...../.....", R"([{"object_type": "skidder", "value": 1}])",
                "y^opy/opypo/ggygb/rrbrb");
    EXPECT_TRUE(chase.level.at(1, 3).is("skidder_head"));
    EXPECT_EQ(countOf(chase.level, GameObjectType::BUTTERFLY), 1);
}

TEST(Runner, a_catch_starts_his_patience_anew_and_floods_nothing_before_its_goal_is_met) {
    Chase chase("GG.../GG.../...HH/...HH",
                R"([{"object_type": "skidder", "value": 2, "moves_till_run": 2, "percent_to_flood": 100}])");
    chase.level.swap(3, 1, Left);
    chase.catchHim();
    ASSERT_TRUE(chase.runner());
    const ObjectId hidden = chase.runner()->id();
    EXPECT_EQ(countOf(chase.level, "grease", Layer::OBSTRUCTIONS), 3);

    chase.level.swap(3, 0, Left);
    EXPECT_EQ(chase.level->matchManager().move(), 2);
    EXPECT_EQ(chase.runner()->id(), hidden);
}

TEST(Runner, a_completed_goal_floods_the_board_in_its_own_way) {
    Chase chase("GG.../GG.../...../G....",
                R"([{"object_type": "skidder", "value": 1, "percent_to_flood": 100, "layer_to_flood": 1},
                                               {"object_type": "skidder", "value": 1}])");
    chase.catchHim();
    EXPECT_EQ(countOf(chase.level, "grease", Layer::OBSTRUCTIONS), 19);  // all cells but the runner's head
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

TEST(Undo, does_not_reach_behind_a_knockout_or_a_catch) {
    const RoundOptions withUndo{.undo = true, .shuffles = false};
    Duel duel("ggyp/rrbr", "..../BBBU", R"([{"value": 4}, {"value": 3}])");
    duel.level.options(withUndo).swap(3, 0, Left);
    EXPECT_EQ(duel.boss().knockouts(), 1);
    EXPECT_FALSE(duel.level->undoMove());

    Chase chase("GG.../GG.../...HH/...HH", R"([{"object_type": "skidder", "value": 2}])");
    chase.level.options(withUndo).swap(3, 1, Left);
    chase.catchHim();
    EXPECT_EQ(chase.level->goals[0].current, 1);
    EXPECT_FALSE(chase.level->undoMove());
}

TEST(Runner, a_swarm_of_grease_that_never_covers_him_comes_to_an_end) {
    Chase chase("GG.../GG.../...../.....", R"([{"object_type": "skidder", "value": 2}])");
    chase.level.features({.krzdGreaseSwarm = true});
    chase.catchHim();
    EXPECT_TRUE(chase.level->matchManager().complete());  // no grease hides him, so he is caught at once
}

}  // namespace
}  // namespace test
