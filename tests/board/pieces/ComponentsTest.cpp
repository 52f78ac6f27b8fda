#include "../Hits.h"
#include "board/pieces/components/RuleComponents.h"

namespace test {
namespace {

using namespace game;

constexpr int TARGETS = 4;
constexpr int COVERS = 8;
constexpr int TILES = 10;
constexpr int HONEY = 12;

std::string blockerWith(std::string_view components) {
    return R"({"type": "blocker", "flags": 24, "components": {)" + std::string(components) + "}}";
}

TEST(Blockers, take_a_hit_from_each_match_beside_them) {
    const struct {
        const char* components;
        rt::Value data;
        int matches;
    } BLOCKERS[]{
        {R"("proximity_explode": {})", {}, 1},
        {R"("proximity_explode": {}, "layered": {"explodeNum": 3})", {}, 4},
        {R"("proximity_explode": {}, "layered": {"explodeNum": 3})", 0, 1},
        {R"("proximity_explode": {}, "layered": {"explodeNum": 3})", "2", 3},
        {R"("proximity_explode": {"function": "forceExplode"}, "layered": {"explodeNum": 3})", {}, 1},
        {R"("proximity_explode": {}, "layered": {"explodeNum": 2, "repeatable": true})",
         {},
         BesideAMatch::NEVER},
        {R"("layered": {})", {}, BesideAMatch::NEVER},
    };
    for (const auto& [components, data, matches] : BLOCKERS) {
        BesideAMatch b;
        b.define("blocker", blockerWith(components)).where('P', "blocker", {}, data);
        EXPECT_EQ(b.matchesUntilGone(), matches) << components;
    }
}

TEST(Blockers, do_not_feel_a_line_that_passes_them_but_lose_all_layers_to_it_when_brittle) {
    board("C~~/-rg").where('C', "crate").hit(0, 0).becomes("C~~/???");
    board("-B")
        .define(
            "blocker",
            blockerWith(R"("proximity_explode": {"function": "forceExplode"}, "layered": {"explodeNum": 3})"))
        .where('B', "blocker")
        .hit(0, 0)
        .becomes("~~");
}

TEST(Blockers, a_setting_that_cannot_work_is_refused_when_the_definitions_load) {
    for (const char* components : {R"("proximity_explode": {"function": "melt"})",
                                   R"("countdown": {"activate_component_type": "fuse"})",
                                   R"("spawn_on_explode": {"blocked_layers": [20]})"})
        EXPECT_THROW(board("r").define("blocker", blockerWith(components)).load(), rt::LoadError)
            << components;
}

TEST(Collectibles, count_at_the_hit_that_their_definition_names) {
    const std::pair<const char*, std::vector<int>> RULES[]{
        {"{}", {1, 1, 1}},
        {R"({"layer": 0})", {0, 0, 1}},
        {R"({"layer": 1})", {0, 1, 1}},
        {R"({"repeatable": true})", {1, 2, 3}},
    };
    for (const auto& [rule, counts] : RULES) {
        TestBoard b("P");
        b.define("blocker",
                 blockerWith(R"("layered": {"explodeNum": 2}, "collectible": )" + std::string(rule)));
        b.where('P', "blocker").goal("blocker", 9);
        for (const int count : counts) EXPECT_EQ(b.hit(0, 0)->goals[0].current, count) << rule;
    }
}

TEST(Tiles, are_cleared_by_fruit_and_special_pieces_that_break_on_them) {
    TestBoard b("rrgr~");
    b.where('t', "clearable").where('T', "cracker", {}, 1).where('h', "honey").tiles("tT.tt").tiles("h...h");
    b.swap(3, 0, Left).becomes(".T.tt", TILES).becomes("....h", HONEY);

    board("*Cg")
        .where('C', "crate")
        .where('t', "clearable")
        .tiles("ttt")
        .hit(0, 0)
        .hit(1, 0)
        .becomes(".t?", TILES);
}

TEST(Targets, are_collected_when_their_last_cover_goes) {
    TestBoard b("rgb/ypo");
    b.where('T', "target", {}, "2x2")
        .where('i', "ice")
        .where('I', "ice", {}, 1)
        .randomRefill("rgbypo")
        .seed(3);
    b.tiles("T../...").tiles("Ii./.ii").goal("target", 2).start();
    const auto melt = [&](int x, int y) {
        b.at(x, y, COVERS).explode();
        b->advanceTime();
        return b->goals[0].current;
    };
    EXPECT_EQ(melt(2, 0), 0);
    EXPECT_EQ(melt(1, 0), 0);
    EXPECT_EQ(melt(1, 1), 0);
    EXPECT_EQ(melt(0, 1), 0);
    EXPECT_EQ(melt(0, 1), 1);
    b.becomes(".../...", TARGETS);
}

TEST(Targets, without_a_cover_or_a_size_go_with_the_first_cover_anywhere) {
    for (const char* size : {"1x1", "0x2", "large"})
        board("rg")
            .where('T', "target", {}, size)
            .where('i', "ice")
            .tiles("T.")
            .tiles(".i")
            .hit(1, 0)
            .becomes("..", TARGETS);
}

TEST(Targets, go_as_their_last_cover_is_seen_to_break_and_a_bare_one_at_once) {
    TestBoard b("-rg");
    b.where('T', "target", {}, "1x1").where('i', "ice").tiles(".TT").tiles("..i").hit(0, 0);
    std::map<int, double> times;
    for (const auto& [time, hit] : firstWave(b, TARGETS)) times[hit.piece.cell.x] = time;
    EXPECT_EQ(times, (std::map<int, double>{{1, 0}, {2, 2 * EXPLODE_DELAY_DURATION}}));
}

TEST(Covers, tell_of_their_last_hit_only) {
    struct Ear : BoardListener {
        void onObstructionRemoved(const GameObject&) override { ++removed; }
        int removed = 0;
    } ear;
    TestBoard b("r");
    ear.listenTo(b.where('I', "ice", {}, 1).tiles("I").randomRefill().game().bus());
    b.hit(0, 0);
    EXPECT_EQ(ear.removed, 0);
    b.hit(0, 0);
    EXPECT_EQ(ear.removed, 1);
}

TEST(Targets, in_the_editor_a_new_one_replaces_what_it_overlaps) {
    TestBoard b("rgb/ypo");
    b.where('T', "target", {}, "2x2").where('s', "popsicle", {}, "1x1").tiles("T../...").tiles(".../.s.");
    b.options({.editor = true}).load().becomes(".../.s.", TARGETS);
}

// ---- after a move ----

constexpr const char* TIME_BOMB =
    R"("breaker": {"shape": "row"}, "countdown": {"explodeNum": 2, "activate_component_type": "breaker"})";

TEST(Countdowns, go_off_at_their_move) {
    const std::pair<const char*, int> BOMBS[]{
        {R"({"type": "blocker"})", 3},
        {R"({"type": "blocker", "data": 0})", 1},
        {R"({"type": "blocker", "data": 0, "modifierType": "timelock", "modifierData": 4})", 3},
    };
    for (const auto& [record, moves] : BOMBS) {
        BesideAMatch b;
        b.define("blocker", blockerWith(TIME_BOMB)).whereRecord('P', record).goal("blocker", 9);
        EXPECT_EQ(b.matchesUntilGone(), moves) << record;
        EXPECT_EQ(b.stage().all<happened::Hit>().back().second.shape, BreakType::ROW);
        EXPECT_EQ(b->goals[0].current, 0);
    }
}

TEST(Countdowns, do_not_count_the_move_that_made_them) {
    BesideAMatch b;
    b.define("blocker", blockerWith(TIME_BOMB));
    b.define(
        "egg",
        R"({"type": "egg", "flags": 24, "components": {"proximity_explode": {}, "spawn_on_explode": {"types": ["blocker"]}}})");
    b.where('P', "egg");
    b.match();
    EXPECT_EQ(b.matchesUntilGone(), 3);
}

TEST(Countdowns, are_harmless_when_broken_in_time) {
    board("Pg")
        .define("blocker", blockerWith(TIME_BOMB))
        .where('P', "blocker", {}, 0)
        .hit(0, 0)
        .becomes("~g");
}

TEST(GoalThresholds, add_their_components_when_the_goal_is_near) {
    BesideAMatch b;
    b.define(
        "blocker",
        blockerWith(
            R"("goal_threshold": {"object_type": "match_object", "limit": 4, "actions": {"proximity_explode": {}}})"));
    b.where('P', "blocker").goal("match_object", 10, "red");
    EXPECT_EQ(b.matchesUntilGone(), 3);
}

TEST(ControllableTiles, change_hands_and_are_never_used_up) {
    TestBoard b("r");
    GameObject& tile = b.where('c', "controllable_tile", {}, "boss").tiles("c").at(0, 0, COVERS);
    for (int i = 0; i < 3; ++i) tile.explode();
    ControllableComponent::update(tile, Controller::User, 0);
    EXPECT_EQ(ControllableComponent::controlledBy(b.at(0, 0, COVERS)), Controller::User);
    ControllableComponent::reset(tile);
    EXPECT_EQ(ControllableComponent::controlledBy(tile), Controller::Boss);
}

// ---- what pieces leave behind ----

TEST(Morphs, a_capsule_or_an_ice_cube_becomes_the_fruit_that_broke_it) {
    for (const char* type : {"capsule", "ice_cube"})
        board("Drrgr").where('D', type).swap(4, 0, Left).becomes("r~~~g");
}

TEST(Spawns, land_where_their_strategy_says) {
    const std::pair<const char*, const char*> SPAWNS[]{
        {R"("types": ["crate"])", "Crgb"},
        {R"("types": ["crate"], "strategy": "random", "count": 5, "filter_types": ["match_object"])", "CCCC"},
        {R"("types": ["crate"], "strategy": "random", "filter_types": ["match_object"], "filter_color": "red", "blocked_layers": [10])",
         "yrCb"},
        {R"("types": ["crate"], "strategy": "random", "filter_hasModifier": false)", "yrgb"},
        {R"("types": ["bomb_breaker"], "strategy": "goal_based", "filter_types": ["match_object"])", "yr@b"},
        {R"("types": ["target"], "color": "yellow", "strategy": "goal_based", "filter_types": ["match_object"])",
         "yryb"},
        {R"("types": ["crate"], "strategy": "sideways")", "yrgb"},
        {R"("types": [])", "yrgb"},
    };
    for (const auto& [settings, after] : SPAWNS) {
        SCOPED_TRACE(settings);
        TestBoard b("Prgb");
        b.define("blocker", blockerWith(R"("spawn_on_explode": {)" + std::string(settings) + "}"));
        b.where('P', "blocker").where('C', "crate").where('t', "clearable").tiles("...t");
        b.refill("y").goal("match_object", 9, "green").hit(0, 0).becomes(after);
    }
}

TEST(Spawns, leave_a_special_piece_that_was_earned_in_their_place) {
    board("gbSbg/rrgrr")
        .where('S', "blood_orange_slice")
        .where('R', "blood_orange_rind")
        .refill("ypyp")
        .swap(2, 1, Down)
        .becomes("ypRyp/gb*bg");
}

TEST(Spawns, come_at_the_last_hit_or_at_each_up_to_a_threshold) {
    const std::pair<const char*, std::vector<int>> RULES[]{
        {"", {0, 0, 0, 1}},
        {R"(, "ignore_explodeCount": true, "explode_threshold": 2)", {1, 2, 2, 2}},
    };
    for (const auto& [rule, counts] : RULES) {
        TestBoard b("Prgb");
        b.define(
            "blocker",
            blockerWith(
                R"("layered": {"explodeNum": 3}, "spawn_on_explode": {"types": ["crate"], "strategy": "random",
                                           "filter_types": ["match_object"])" +
                std::string(rule) + "}"));
        b.where('P', "blocker").where('C', "crate");
        for (const int count : counts)
            EXPECT_EQ(std::ranges::count(b.hit(0, 0).picture(), 'C'), count) << rule;
    }
}

TEST(Spawns, a_level_may_say_what_a_piece_leaves) {
    board("S")
        .refill("y")
        .where('S', "blood_orange_slice")
        .set(
            "data",
            R"([{"type": "spawn_on_explode", "object_type": "blood_orange_slice", "spawn_table": [{"type": "rainbow"}]}])")
        .hit(0, 0)
        .becomes("*");
}

TEST(Spawns, a_bee_leaves_honey_and_a_chocolate_fountain_coats_a_fruit) {
    board("yBgy").where('B', "bee").where('h', "honey").swap(3, 0, Left).becomes(".h..", HONEY);

    TestBoard b("Fg");
    EXPECT_FALSE(b.where('F', "chocolate_fountain").hit(0, 0).hit(0, 0).at(1, 0).hasModifier());
    EXPECT_TRUE(b.hit(0, 0).at(1, 0).hasModifier(ModifierType::CHOCOLATE));
}

TEST(Spawns, a_fountain_pours_at_every_hit_and_for_a_rainbow_that_is_fed_to_it) {
    TestBoard fed("*Fg#g#g");
    fed.where('F', "fountain", "blue").swap(0, 0, Right).becomes("~Fb#b#b");
    TestBoard hit("Fg#g#g#g#");
    hit.where('F', "fountain", "blue");
    for (const int blue : {3, 4}) EXPECT_EQ(std::ranges::count(hit.hit(0, 0).picture(), 'b'), blue);
}

// ---- modifiers ----

std::string fruitUnder(std::string_view modifier, std::string_view data, std::string_view color = "blue") {
    return R"({"type": "match_object", "color": ")" + std::string(color) + R"(", "modifierType": ")" +
           std::string(modifier) + R"(", "modifierData": )" + std::string(data) + "}";
}

TEST(Cages, count_moves_and_matches_beside_them_alike) {
    TestBoard b("_N___F/rrgr_#");
    b.whereRecord('N', fruitUnder("timelock", "3")).whereRecord('F', fruitUnder("timelock", "3", "green"));
    b.swap(3, 0, Left);
    EXPECT_EQ(b.at(1, 1).getModifierLayer(), 1);
    EXPECT_EQ(b.at(5, 1).getModifierLayer(), 2);
    b.hit(5, 1);
    EXPECT_EQ(b.at(5, 1).getModifierLayer(), 1);
    EXPECT_EQ(b.at(1, 1).getModifierLayer(), 1);
}

TEST(Cages, one_without_a_count_waits_for_a_hit) {
    TestBoard b("rrgr_C");
    b.whereRecord('C', fruitUnder("timelock", "0"))
        .swap(3, 0, Left)
        .becomes("~~~g_C")
        .hit(5, 0)
        .becomes("~~~g_b");
}

TEST(Cages, what_opens_with_the_last_move_still_matches_and_wins) {
    TestBoard b("rrgrbCb");
    b.whereRecord('C', fruitUnder("timelock", "1")).goal("match_object", 3, "blue").moves(1).swap(3, 0, Left);
    EXPECT_TRUE(b->matchManager().complete());
}

TEST(Chocolate, doubles_its_match_once) {
    TestBoard b("CCgr");
    b.whereRecord('C', fruitUnder("chocolate_modifier", "0", "red"))
        .goal("match_object", 99, "red")
        .swap(3, 0, Left);
    EXPECT_EQ(b->goals[0].current, 6);
}

TEST(Spinach, bursts_beside_a_match_but_not_beside_a_line) {
    board("Srrgr").whereRecord('S', fruitUnder("spinach", "0")).swap(4, 0, Left).becomes("b~~~g");
    board("S|").whereRecord('S', fruitUnder("spinach", "0")).hit(1, 0).becomes("S~");
}

TEST(CryoChambers, open_and_close_with_each_move_and_break_only_while_open) {
    BesideAMatch b;
    b.whereRecord('P', fruitUnder("cryo_chamber", R"("closed")")).hit(1, 0);
    b.match();
    EXPECT_TRUE(b.at(1, 0).modifier.open);
    b.match();
    EXPECT_EQ(b.picture().find('P'), std::string::npos);
    EXPECT_NE(b.picture().find('b'), std::string::npos);
}

TEST(CryoChambers, burst_when_the_level_is_won) {
    TestBoard b("rrgr_C");
    b.whereRecord('C', fruitUnder("cryo_chamber", R"("closed")")).goal("match_object", 3, "red").moves(1);
    b.swap(3, 0, Left);
    EXPECT_EQ(b.picture().find('C'), std::string::npos);
}

}  // namespace
}  // namespace test
