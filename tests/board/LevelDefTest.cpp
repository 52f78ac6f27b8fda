/*
 * Checks what becomes of level and episode records between JSON and the game. readLevel turns a
 * parsed document into a LevelDef, whose toJSONObject, toCSV and queries are compared with literal
 * results. Foreign levels go through LevelConverter and stay plain JSON values, and an episodes
 * document is filled up after reading.
 */
#include "board/definitions/LevelDef.h"

#include "board/definitions/LevelConverter.h"
#include "data/Errors.h"
#include "data/formats/Json.h"
#include "services/worlds/EpisodeDef.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;

// The numbers show the order of the work: the inline portal_outlet becomes entry 2 of object_db
// and the inline cage entry 3, so layers are gone through before objects. The inline spawner
// equals entry 1 and reuses it. Both ends of the portal move to layer 16, and layer 17 stays in
// the record though it is now empty.
TEST(LevelDef, an_old_file_is_brought_up_to_date_in_one_reading) {
    const LevelDef level = readLevel(parseJson(R"({"mode": "clear_tiles",
        "goals": [{}, {"armature": "zelvin"}, {"armature": "vessa"}],
        "object_db": [{"type": "portal_inlet"}, {"type": "spawner"}],
        "objects": {"0_0": {"type": "cage"}, "1_0": 1.0},
        "layers": {"17": {"0_0": 0}, "18": {"2_3": {"type": "portal_outlet"}, "4_5": {"type": "spawner"}}}})"));

    const Value record = level.toJSONObject();
    EXPECT_EQ(record["goals"],
              parseJson(R"([{"armature":"orlo"}, {"armature":"zelvin_capsule"}, {"armature":"vessa"}])"));
    EXPECT_EQ(record["layers"], parseJson(R"({"16": {"0_0": 0, "2_3": 2}, "17": {}, "18": {"4_5": 1}})"));
    EXPECT_EQ(record["objects"], parseJson(R"({"0_0": 3, "1_0": 1})"));
    EXPECT_TRUE(std::ranges::is_sorted(record.members(), {}, &Value::Member::key));
    // Reading the new record must change nothing more, or a level would drift each time it is
    // saved.
    EXPECT_EQ(rt::toJson(readLevel(record).toJSONObject()), rt::toJson(record));
}

TEST(LevelDef, a_faulty_record_names_the_fault) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"objects": {"1_1": 0}})", "objects: 1_1: object_db has no entry 0"},
        {R"({"layers": {"18": {"-1_2": {}}}})", R"(layers: 18: "-1_2" is not <column>_<row>)"},
        {R"({"layers": {"top": {}}})", R"(layers: "top" is not the number of a layer)"},
        {R"({"spawners": {"a": {"spawn_table": 3}}})", "spawners: a: spawn_table: expected a list, found 3"}};
    for (const auto& [json, message] : cases)
        EXPECT_THAT([&] { readLevel(parseJson(json)); },
                    testing::ThrowsMessage<rt::LoadError>(testing::StrEq(message)));
}

TEST(LevelDef, stars_need_their_score) {
    LevelDef level;
    EXPECT_EQ(level.scoreThreshold(1000), 0);
    level.scores = {100, 200, 300};
    for (const auto& [score, stars] : {std::pair{99, 0}, {100, 1}, {299, 2}, {300, 3}})
        EXPECT_EQ(level.scoreThreshold(score), stars);
}

TEST(LevelDef, the_heaviest_colours_are_the_top_ones) {
    LevelDef level;
    // Red with 10 and blue with 9 take the two top places. Yellow, also at 9, loses the tie, and
    // the bottom holds 5 - 2 = 3 colours, so weight 0 still counts.
    level.colors = {{"green", 5}, {"blue", 9}, {"red", 10}, {"yellow", 9}, {"purple", 0}};
    level.setTopAndBottomColors();
    EXPECT_EQ(level.topColors(), (ColorWeights{{"red", 10}, {"blue", 9}}));
    EXPECT_EQ(level.bottomColors().size(), 3u);

    // The level is used again, so the second call has to replace the earlier result. A single
    // colour leaves the top empty.
    level.colors = {{"red", 1}};
    level.setTopAndBottomColors();
    EXPECT_TRUE(level.topColors().empty());
}

TEST(LevelDef, lists_what_can_spawn_in_a_colour) {
    const LevelDef level = readLevel(parseJson(R"({"colors": {"red": 1, "blue": 0},
        "spawn_table": [{"type": "cracker"}, {"type": "bomb_breaker", "color": "red"}],
        "spawners": {"a": {"spawn_table": [{"type": "cage", "color": "any"}]}}})"));
    // Weight 0 keeps blue out, and the cracker is left out because its entry has no colour. The
    // order counts: fruit first, then the level's own table, then the tables of its spawners.
    const std::vector<SpawnableObject> expected{
        {"match_object", "red"}, {"bomb_breaker", "red"}, {"cage", "any"}};
    EXPECT_EQ(level.getSpawnableObjects(), expected);
}

TEST(LevelDef, is_exported_for_a_spreadsheet) {
    const LevelDef level = readLevel(parseJson(R"({"numericId": 7, "width": 9, "height": 8, "mode": "dig",
        "colors": {"red": 2}, "scores": [10], "objects": {"0_1": {"type": "cage"}}})"));
    EXPECT_EQ(level.toCSV(), "numericId,7\nwidth,height\n9,8\nmode,dig\ncolors\nred,2\ngoals\nlimit\n"
                             "scores\n10\nboosters\nobjects\n0_1,0\nlayers\nobject_db\ntype,cage\n\n");
}

TEST(Episodes, worlds_that_the_document_lacks_follow_the_rule) {
    auto config =
        rt::readRecord<EpisodesConfigVO>(parseJson(R"({"episodes": {"2": {"levelMap": {"21": 900}}}})"));
    // A world has twenty levels: world 7 runs from 6 * 20 + 1 = 121 to 7 * 20 = 140. World 2 is
    // already there and keeps its 900, so 120 keys come out and not 121.
    config.completeUpTo(120);

    EXPECT_EQ(config.find(2)->levelMap.at(21), 900);
    EXPECT_EQ(config.find(7)->minLevel(), 121);
    EXPECT_EQ(config.find(7)->maxLevel(), 140);
    EXPECT_EQ(config.find(119)->outro_vignette, "v_world119_res");
    EXPECT_EQ(config.find(120)->outro_vignette, "");
    EXPECT_EQ(config.keys.size(), 120u);
}

TEST(LevelConverter, a_foreign_level_gets_shared_objects_and_counted_goals) {
    const Value record = *LevelConverter::QZConvert(parseJson(R"({"mode": "popsicle", "author": "x",
        "objects": {"0_0": {"type": "match_object", "color": "red"}, "1_0": {"type": "cracker", "color": "white", "data": 3}},
        "layers": {"3": {"0_0": {"type": "popsicle", "data": {"index": "pop_1x2"}},
                         "1_0": {"type": "popsicle", "data": {"index": "pop_1x2"}}}},
        "goals": [{"object_type": "popsicle"}]})"),
                                                    10000);

    EXPECT_EQ(record["mode"], "collect_target");
    EXPECT_FALSE(record.has("author"));
    // Two equal definitions share one entry of object_db, so both cells hold 3.
    EXPECT_EQ(record["layers"]["3"], parseJson(R"({"0_0": 3, "1_0": 3})"));
    EXPECT_EQ(record["object_db"][1]["id"], "match_object_red");
    // The id of a fruit includes its colour, that of the cracker is only its type. The cracker's
    // data goes down from 3 to 2.
    EXPECT_EQ(record["object_db"][2],
              parseJson(R"({"type": "cracker", "id": "cracker", "color": "white", "data": 2})"));
    EXPECT_EQ(record["object_db"][3]["data"], "1x2");
    EXPECT_EQ(
        record["goals"][0],
        parseJson(R"({"object_type": "popsicle", "armature": "vessa", "type": "customer", "value": 5})"));
}
