#include "board/definitions/LevelDef.h"
#include "board/metrics/LevelHash.h"
#include "board/model/BoardUtils.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/BoardBuilder.h"
#include "data/formats/Json.h"
#include "support/TestBoard.h"

namespace test {
namespace {

using namespace game;

std::string complaintAbout(TestBoard& level) {
    try {
        level.load();
    } catch (const rt::LoadError& error) {
        return error.what();
    }
    return "none";
}

TEST(LayingOut, free_colours_avoid_matches_and_named_ones_stay) {
    TestBoard level(R"(?????????/?????????/?????????/rrr??????)");
    level.randomRefill("rgby").load();
    for (int seed = 0; seed < 30; ++seed) {
        level.game().resetForReplay(seed);
        std::vector<MatchCombo> matches;
        level.game().board().boardMatcher().getAllMatchesOnBoard(matches);
        ASSERT_EQ(matches.size(), 1u) << level.picture();
        EXPECT_EQ(matches[0].matches.size(), 3);
        EXPECT_EQ(level.picture().find_first_of("po"), std::string::npos);
    }
}

TEST(LayingOut, a_faulty_level_says_what_is_wrong_with_it) {
    using testing::HasSubstr;
    EXPECT_THAT(complaintAbout(board("A").where('A', "teapot")), HasSubstr("no piece \"teapot\""));
    EXPECT_THAT(complaintAbout(board("A").where('A', "match_object", "mauve")),
                HasSubstr("no colour \"mauve\""));
    EXPECT_THAT(
        complaintAbout(board("A").whereRecord('A', R"({"type": "crate", "modifierType": "morph_modifier"})")),
        HasSubstr("Invalid modifier type: morph_modifier"));
    EXPECT_THAT(complaintAbout(board("r").set("spawn_table", R"([{"type": "honey", "percent": 0.1}])")),
                HasSubstr("\"honey\" cannot be spawned"));
    EXPECT_THAT(
        complaintAbout(board("r/g").tiles("O/I").where('I', "portal_inlet").where('O', "portal_outlet")),
        HasSubstr("would fall for ever"));
    EXPECT_EQ(complaintAbout(board("r").set("mode", R"("Dig")")), "Invalid level mode specified");
}

TEST(RandomColours, are_the_same_all_round_and_differ_from_each_other) {
    TestBoard level("A~A~B~C");
    level.where('A', "match_object", "random")
        .where('B', "row_breaker", "random2")
        .where('C', "match_object", "random3");
    level.randomRefill("rgb").goal("match_object", 9, "random").load();
    std::set<Color> rolled;
    for (int seed = 0; seed < 20; ++seed) {
        level.game().resetForReplay(seed);
        const Color first = level.at(0, 0).color();
        rolled.insert(first);
        EXPECT_EQ(level.at(2, 0).color(), first);
        EXPECT_NE(level.at(4, 0).color(), first);
        EXPECT_EQ(level.at(6, 0).color(), first) << "three colours have no fourth slot";
        EXPECT_EQ(level->goals[0].color, first);
    }
    EXPECT_EQ(rolled, (std::set{Color::RED, Color::GREEN, Color::BLUE}));
}

TEST(RandomColours, a_chain_keeps_slots_apart_and_survives_a_circle) {
    for (const char* firstRow : {R"({"chain": []})", R"({"chain": [2]})"}) {
        TestBoard level("AB");
        level.where('A', "match_object", "random").where('B', "match_object", "random2");
        level.set("data",
                  std::string(R"([{"type": "random_chain", "data": {"2": {"chain": [0], "red": 1}, "0": )") +
                      firstRow + "}}]");
        for (int seed = 0; seed < 12; ++seed) {
            level.load().game().resetForReplay(seed);
            EXPECT_NE(level.at(0, 0).color(), level.at(1, 0).color());
        }
    }
}

TEST(Goals, take_settings_from_the_top_first_and_an_icon_for_their_customer) {
    TestBoard level("r");
    level.define("jam", R"({"type": "jam", "textures": {"layer_0": "jar", "goal": {"vessa": "pot"}}})");
    level.set("goals", R"([{"object_type": "jam", "value": 1, "armature": "vessa", "cust_num": "2",
                            "moves_to_award": 3, "data": {"moves_to_award": 5, "moves_till_run": 4}},
                           {"object_type": "jam", "value": 1, "armature": "orlo", "cust_num": -1}])");
    const LevelRequirementDef &first = level->goals[0], &second = level->goals[1];
    EXPECT_EQ(first.data.moves_to_award.asInt(), 3);
    EXPECT_EQ(first.data.moves_till_run.asInt(), 4);
    EXPECT_EQ(first.custNum, 2);
    EXPECT_EQ(second.custNum, 0);
    EXPECT_STREQ(first.getTargetTextureName().text(), "pot");
    EXPECT_STREQ(second.getTargetTextureName().text(), "jar");
}

TEST(Goals, the_first_customer_chooses_the_skin_of_hidden_targets) {
    const std::tuple<const char*, const char*, int> cases[]{
        {"collect_target", "quillon", 1}, {"collect_target", "vessa", 0}, {"dig", "quillon", 0}};
    for (const auto& [mode, armature, skin] : cases) {
        TestBoard level("r");
        level.set("mode", rt::toJson(mode));
        level.set("goals",
                  R"([{"object_type": "target", "value": 1, "armature": )" + rt::toJson(armature) + "}]");
        EXPECT_EQ(level->modeSkin, skin) << mode << ' ' << armature;
    }
}

TEST(Saving, the_editor_gets_back_what_it_laid_out) {
    TestBoard level("?A/KC");
    level.tiles("T./T.")
        .where('T', "clearable")
        .where('A', "match_object", "random2")
        .where('K', "crate", {}, 2);
    level.whereRecord(
        'C', R"({"type": "match_object", "color": "blue", "modifierType": "timelock", "modifierData": 3})");
    LevelDef saved = readLevel(level.options({.editor = true}).level());
    BoardBuilder::save(level.load().game().board(), saved);
    EXPECT_EQ(saved.object_db.size(), 5u);

    level.game().loadLevel(LevelPlan::of(saved, boardConfig()), {.editor = true});
    EXPECT_EQ(level.at(0, 1).color(), Color::ANY);
    EXPECT_EQ(level.at(1, 1).color(), Color::RANDOM2);
    EXPECT_EQ(level.at(0, 0).layerCount(), 2);
    EXPECT_EQ(level.at(1, 0).getModifierLayer(), 3);
    level.becomes("T./T.", 10);
}

TEST(Saving, the_pieces_read_back_from_their_json) {
    TestBoard level("r./*-");
    Board& board = level.load().game().board();
    const ObjectId before = level.at(0, 0).id();
    BoardBuilder::fromJSONObject(board, BoardBuilder::toJSONObject(board));
    level.becomes("r./*-");
    EXPECT_EQ(board.find(before), nullptr);
}

TEST(Copies, have_the_cage_and_the_arming_of_the_original_and_stay_off_the_board) {
    TestBoard level("C");
    level.whereRecord(
        'C', R"({"type": "match_object", "color": "blue", "modifierType": "timelock", "modifierData": 3})");
    GameObjectComponentFactory::addBreakerToObject(level.at(0, 0), BreakType::CROSS);
    const GameObject& copy = level->factory().clone(level.at(0, 0));
    EXPECT_EQ(copy.color(), Color::BLUE);
    EXPECT_EQ(copy.getModifierLayer(), 3);
    ASSERT_TRUE(copy.isActive(ComponentType::BREAKER));
    EXPECT_EQ(copy.state.breaker.shapes.front(), BreakType::CROSS);
    EXPECT_FALSE(copy.isOnBoard());
}

TEST(Highlights, show_what_the_next_hit_would_serve_and_the_cell_of_a_lesson) {
    struct Spotlight final : BoardStage {
        void showBoard(const Board&) override {}
        void show(std::span<const Happening>, PassShown) override {}
        void highlight(ObjectId piece, Highlight how) override { lit.emplace_back(piece, how); }
        std::vector<std::pair<ObjectId, Highlight>> lit;
    } stage;
    TestBoard level("Kkr");
    level.where('K', "crate", {}, 2)
        .where('k', "crate", {}, 0)
        .goal("crate", 2)
        .start()
        .game()
        .setStage(&stage);
    BoardUtils::highlightCustomerOrder(*level, level->goals[0]);
    BoardUtils::highlightTutorialMatch(*level, {2, 0});
    BoardUtils::stopHighlightTutorialMatch(*level, {5, 0});
    EXPECT_THAT(stage.lit, testing::ElementsAre(std::pair(level.at(1, 0).id(), Highlight::CustomerOrder),
                                                std::pair(level.at(2, 0).id(), Highlight::Tutorial)));
}

TEST(Shaking, is_seen_only_where_it_is_switched_on) {
    for (const bool on : {false, true}) {
        TestBoard level("r");
        level.features({.shakeBoard = on})->shakeBoard();
        level.game().advanceTime();
        EXPECT_EQ(level.stage().all<happened::Shaken>().size(), std::size_t(on));
    }
}

TEST(LevelHashes, are_taken_from_text_of_a_fixed_form) {
    EXPECT_EQ(
        toStableJson(rt::parseJson(R"({"b": [1, {"x": null}], "a": {}, "c": "\u0001"})")),
        "{\n  \"a\":{},\n  \"b\":[\n    1,\n    {\n      \"x\":null\n    }\n  ],\n  \"c\":\"\\u0001\"\n}");
}

TEST(Searches, go_column_by_column_past_holes_covers_and_what_a_filter_refuses) {
    TestBoard level("rg_/b-y");
    level.tiles(".../..H").where('H', "honey").load();
    const int honey[]{12};
    const ObjectList found =
        BoardUtils::findGameObjects(*level, honey,
                                    {GameObjectMatchableFilter(), !HasComponentFilter(ComponentType::BREAKER),
                                     ColorFilter(Color::GREEN)});
    EXPECT_THAT(std::vector(found.begin(), found.end()),
                testing::ElementsAre(&level.at(0, 0), &level.at(0, 1)));
    EXPECT_EQ(GameObjectUtil::getLastBreakableElementRow(*level, 1), &level.at(1, 1));
}

TEST(Swipes, need_more_than_three_pixels_and_lean_to_the_horizontal) {
    using GameObjectUtil::swipeDirection;
    EXPECT_EQ(swipeDirection({3, 0}), Direction::NONE);
    EXPECT_EQ(swipeDirection({-5, 5}), Left);
    EXPECT_EQ(swipeDirection({2, 5}), Down);
}

}  // namespace
}  // namespace test
