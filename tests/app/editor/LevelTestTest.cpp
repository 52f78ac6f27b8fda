#include "app/editor/fulltest/LevelTest.h"
#include "../../features/events/SampleEvents.h"
#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "runtime/files/UserFiles.h"
#include "services/GameConfig.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Designer.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::Value;

struct FullTest : testing::Test {
    static rt::Folder files() { return {rt::documentsFolder() + "/autoTest", rt::Folder::Access::ReadWrite}; }
    static Value controller() { return rt::parseJson(*files().read("controller.json")); }
    static Value results() { return rt::parseJson(*files().read(files().list().back())); }

    void begin(std::string_view controller) {
        ASSERT_FALSE(files().write("controller.json", controller));
        game.restart();
    }
    bool reaches(int level, double seconds) {
        return game.waitUntil([level] { return LevelTest::get().curTestLevel == level; }, seconds);
    }

    test::Player game{test::designer::DESK};
};

TEST_F(FullTest, goes_through_the_editor_and_resumes_after_a_kill) {
    begin(R"({"mode": 0, "currentLevel": 2, "attempts": 5, "owner": "night shift"})");
    game.wait(3);
    test::designer::level(3)->setMoves(1);
    ASSERT_TRUE(reaches(4, 400)) << game.tree();
    EXPECT_EQ(results()["2"]["attempts"], 1);
    EXPECT_EQ(results()["3"]["attempts"], 3);
    EXPECT_EQ(results()["numPlayed"], 5);
    EXPECT_THAT(results()["Start"].toString(), testing::MatchesRegex("2027-1-15_8-0-[0-9]+"));
    EXPECT_EQ(controller(),
              rt::parseJson(R"({"mode": 0, "currentLevel": 3, "attempts": 9, "owner": "night shift"})"));

    game.restart();
    ASSERT_TRUE(game.waitUntil([&] { return LevelTest::get().fullTesting; }));
    EXPECT_EQ(Singleton::user().currentLevelId(), 3);
    test::designer::ctrl(game, 'x');
    EXPECT_FALSE(LevelTest::get().fullTesting);
}

TEST_F(FullTest, goes_through_the_main_map_losing_and_winning_each_level) {
    game.toHub(12);
    begin(R"({"mode": 1, "currentLevel": 12, "attempts": 0})");
    EXPECT_TRUE(game.waitToSee("RetryRevampPopup", 200));
    ASSERT_TRUE(reaches(13, 200)) << game.tree();
    EXPECT_EQ(results()["12"]["attempts"], 1);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 13);
    EXPECT_GT(game.coins(), 1000) << "it bought no coins";
}

TEST(FullTestOfAnEvent, walks_a_trail) {
    test::GameOptions desk = test::designer::DESK;
    desk.ground = test::onDay(1);
    test::Player game(desk);
    game.toHub(40);
    ASSERT_FALSE(
        FullTest::files().write("controller.json", R"({"mode": 2, "currentLevel": 99999, "attempts": 0})"));
    game.restart();
    const auto hasWalked = [] {
        const EventDef* river =
            Singleton::inited() ? Singleton::eventManager().getActiveEvent("LTM") : nullptr;
        return river && river->progress().currentProgress == 4 && Singleton::user().currentLevelId() == 90005;
    };
    EXPECT_TRUE(game.waitUntil(hasWalked, 900)) << game.tree();
}

TEST_F(FullTest, ends_after_the_last_level_and_never_begins_without_a_controller_file) {
    begin("not JSON");
    game.wait(25);
    EXPECT_FALSE(LevelTest::get().fullTesting || Singleton::inited());

    LevelTest::get().startNewTest();
    LevelTest::get().curTestLevel = Singleton::gameConfig().maxEpisodes() * LEVELS_PER_EPISODE - 1;
    LevelTest::get().advance();
    EXPECT_TRUE(LevelTest::get().fullTesting);
    LevelTest::get().advance();
    EXPECT_FALSE(LevelTest::get().fullTesting);
}

}  // namespace
