/*
 * Checks how level documents, packaged or sent by the backend, become entries of the level
 * dictionary. The fixture holds the services and the dictionary. A test stores its documents
 * first, through addFile or backendSends, and then loads them by file name, so that the load sees
 * them. A level that cannot be read shows up among the complaints that the services gather, while
 * text that is no JSON throws.
 */
#include "services/worlds/LevelDictionary.h"

#include "data/formats/Amf3.h"
#include "data/formats/Json.h"
#include "services/GameConfig.h"
#include "services/assets/AssetManager.h"
#include "services/player/User.h"
#include "services/worlds/UserUtil.h"
#include "support/Services.h"

#include <gmock/gmock.h>

using namespace game;

namespace {

struct Levels : testing::Test {
    // Packs the readable JSON as AMF3, the form in which level files are handed to the asset
    // manager. With the name of a packaged file, such as episode_1, the test's own levels take the
    // place of the packaged ones.
    static void addFile(const std::string& name, const char* json) {
        Singleton::assetManager().addByteArray(name, rt::writeAmf3(rt::parseJson(json)));
    }

    // Stays above `levels`, because members are initialised in this order and the dictionary is
    // fetched once the services exist.
    test::Services game;
    LevelDictionary& levels = BootstrapConfig::getLevelDictionary();
};

}  // namespace

TEST_F(Levels, every_packaged_level_can_be_read_and_has_a_board_goals_and_moves) {
    for (int world = 1; world <= Singleton::gameConfig().maxEpisodes(); ++world)
        ASSERT_TRUE(levels.loadLevelFilesToLevelDict(levels.getLevelFiles(world)));

    EXPECT_THAT(game.complaints(), testing::IsEmpty());
    // Without this an empty dictionary would pass, since the loop below would have nothing to
    // check.
    ASSERT_TRUE(levels.find(1));
    for (const auto& [id, level] : levels.levels()) {
        EXPECT_EQ(level.numericId, id);
        EXPECT_TRUE(level.moves() > 0 && !level.goals.empty() && !level.objects.empty()) << id;
        EXPECT_TRUE(level.scores.size() == 3 && std::ranges::is_sorted(level.scores)) << id;
    }
}

TEST_F(Levels, a_file_is_read_again_only_after_the_backend_has_changed) {
    levels.loadLevelFileToLevelDict("episode_1");
    LevelDef* level = levels.find(2);
    // A mark that exists only in memory: reading the file again would wipe it out.
    level->source = "an event";
    levels.loadLevelFileToLevelDict("episode_1");
    EXPECT_EQ(level->source, "an event");

    // The key "ab" is no level number and must not turn into level 0. The pointer taken before the
    // reload then shows the 99 moves, so a reload updates the level in place.
    game.backendSends(R"({"episode_1": {"ab": {"moves": "B"}, "2": {"limit": [{"value": 99}]}}})");
    levels.loadLevelFileToLevelDict("episode_1");
    EXPECT_EQ(level->moves(), 99);
    EXPECT_FALSE(levels.find(0));
}

TEST_F(Levels, a_missing_file_or_a_broken_level_names_itself_and_the_others_play) {
    EXPECT_FALSE(levels.loadLevelFileToLevelDict("event_bats"));
    EXPECT_TRUE(game.complainedOf("wasn't loaded yet: event_bats"));

    // 9001 and 9003 both lack a height, yet only 9001 is refused, so its width of 40 is the
    // reason. 9002 has a number where its goals belong.
    addFile("event_bats", R"({"9001": {"width": 40}, "9002": {"goals": 1}, "9003": {"width": 9}})");
    EXPECT_TRUE(levels.loadLevelFileToLevelDict("event_bats"));
    EXPECT_TRUE(game.complainedOf("event_bats, level 9001: no board is 40 by 0"));
    EXPECT_TRUE(game.complainedOf("event_bats, level 9002: goals:"));
    EXPECT_TRUE(!levels.find(9001) && !levels.find(9002) && levels.find(9003));
}

TEST_F(Levels, a_replaced_level_plays_the_board_of_another_which_stays_itself) {
    addFile(
        "episode_1",
        R"({"1": {"numericId": 1}, "2": {"numericId": 2, "title": "two"}, "3": {}, "4": {"title": "four"}})");
    addFile("episode_8", R"({"143": {"numericId": 143, "title": "far"}})");
    // Level 1 borrows from its own file and 3 from a file that is not loaded yet. Level 4 asks for
    // 19, which the stored episode_1 lacks, so it keeps its own board.
    game.backendSends(R"({"GameConfig": {"maxEmbeddedEpisode": 8},
        "LevelReplacementConfig": {"enabled": true, "levelsToReplace": {"1": 2, "3": 143, "4": 19}}})");
    levels.loadLevelFileToLevelDict("episode_1");

    EXPECT_EQ(levels.find(1)->name(), "1  (two)");
    EXPECT_EQ(levels.find(2)->name(), "2  (two)");
    EXPECT_EQ(levels.find(3)->name(), "3  (far)");
    EXPECT_EQ(levels.find(3)->copiedFrom, "143");
    EXPECT_EQ(levels.find(4)->title, "four");
    // Borrowing 143 did not enter it as a level of its own; that takes a load of episode_8.
    EXPECT_FALSE(levels.find(143));

    levels.loadLevelFileToLevelDict("episode_8");
    EXPECT_EQ(levels.find(143)->name(), "143  (far)");
}

TEST_F(Levels, a_world_beyond_the_package_is_filled_by_the_backend_and_by_replacement) {
    game.backendSends(R"({"episode_326": {"6502": {"title": "sent"}},
                          "LevelReplacementConfig": {"levelsToReplace": {"6501": 1}}})");
    Singleton::user().setCurrentLevelId(6501);
    levels.loadLevelFileToLevelDict("episode_326");

    // Only two levels were named, yet the world gets all its 20. Its first is 325 * 20 + 1 = 6501.
    EXPECT_EQ(levels.levels().size(), 20u);
    EXPECT_EQ(levels.find(6501)->copiedFrom, "1");
    EXPECT_EQ(levels.find(6502)->name(), "6502  (sent)");
}

TEST_F(Levels, a_world_may_name_other_files) {
    game.backendSends(R"({"EpisodesConfig": {"episodes": {"1": {"levelFiles": {"0": "a", "1": "b"}},
                          "2": {"levelFiles": {"0": "a"}, "replacementEpisode": "c"}}}})");
    EXPECT_THAT(levels.getLevelFiles(1), testing::ElementsAre("a", "b"));
    // The replacement wins over the world's own list of files.
    EXPECT_THAT(levels.getLevelFiles(2), testing::ElementsAre("c"));
    EXPECT_THAT(levels.getLevelFiles(999), testing::IsEmpty());
}

TEST_F(Levels, an_import_skips_what_it_cannot_convert_and_text_that_is_no_json_changes_nothing) {
    EXPECT_FALSE(levels.setLevelDictionary(R"({"7": {"numericId": 7}})"));
    EXPECT_EQ(levels.setLevelDictionary(R"({"data": {"level": [{"mode": "clear_juice"}, {"mode": "dig"},
                                            {"mode": "popsicle"}]}})",
                                        LevelDictionary::Import::Add),
              "Some levels are not supported");
    EXPECT_THROW(levels.setLevelDictionary("{"), rt::LoadError);
    // Converted levels are numbered from 10000 by their place in the list, so "dig" at index 1
    // leaves a gap at 10001. Level 7 is still there because Add keeps what was loaded before.
    EXPECT_THAT(levels.levels(),
                testing::ElementsAre(testing::Key(7), testing::Key(10000), testing::Key(10002)));
}

TEST_F(Levels, a_level_lies_in_a_world_that_the_player_can_reach) {
    EpisodesConfigVO worlds;
    worlds.completeUpTo(4);
    worlds.episodes[2].levelMap.erase(30);
    // World 3 is the last in reach, so 61, which would open world 4, and 500 both end there. Level
    // 30 counts as world 2 although it was erased from that world's map, and 0 falls to world 1.
    const std::pair<int, int> cases[] = {{0, 1}, {20, 1}, {21, 2}, {30, 2}, {60, 3}, {61, 3}, {500, 3}};
    for (const auto& [level, world] : cases)
        EXPECT_EQ(UserUtil::getEpisodeForLevel(3, worlds, level), world) << level;
}
