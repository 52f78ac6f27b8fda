// Starts the game from a package in which one file is cut short.
#include "support/Game.h"

#include <filesystem>

namespace fs = std::filesystem;

namespace {

constexpr std::string_view THE_FRUIT = "spritesheets/perm-0.png";  // the game cannot run without it

struct DamagedPackage : testing::TestWithParam<const char*> {
    test::GameOptions withFileCutShort() {
        fs::copy("package", package.path(), fs::copy_options::recursive);
        const fs::path file = package / GetParam();
        resize_file(file, file_size(file) / 2);
        return {.ground = {.packageFolder = package.path()}};
    }

    test::TempFolder package;
};

TEST_P(DamagedPackage, is_named_first_in_the_log_and_to_the_player) {
    test::Game game(withFileCutShort());
    const auto isTold = [&] { return game.showsText(GetParam()); };
    if (!game.waitUntil(isTold, 5)) game.pressPlay();
    EXPECT_TRUE(game.waitUntil(isTold, 10));
    EXPECT_EQ(game.failure().empty(), GetParam() != THE_FRUIT);
    ASSERT_THAT(game.complaints(), testing::SizeIs(testing::AllOf(testing::Ge(1), testing::Le(4))));
    EXPECT_THAT(game.complaints().front(), testing::HasSubstr(GetParam()));
}

INSTANTIATE_TEST_SUITE_P(, DamagedPackage,
                         testing::Values(THE_FRUIT.data(), "spritesheets/game-0.xml", "levels/episode_1.zobj",
                                         "animations/orlo.zobj", "fonts/Dosis-ExtraBold.otf",
                                         "zlib/sounds-perm-board.zlib"));

}  // namespace
