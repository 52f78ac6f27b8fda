// Covers LevelScenery.
#include "runtime/display/Image.h"
#include "support/Player.h"

#include <gmock/gmock.h>

#include <set>

namespace {

std::set<std::string> picturesOf(test::Player& game) {
    std::set<std::string> pictures;
    test::walk(game.stage(), [&pictures](rt::DisplayObject& object, int) {
        if (const auto* image = dynamic_cast<rt::Image*>(&object))
            pictures.emplace(image->texture().name().text());
    });
    return pictures;
}

TEST(Places, a_level_shows_its_world_whatever_its_mode) {
    const std::pair<int, std::vector<std::string>> levels[] = {
        {2, {"grid_bg", "window_bg_1"}},
        {22, {"wall_2", "window_bg_2", "window_capsule_1"}},
        {51, {"wall_3", "window_bg_krzd"}},
        {180, {"wall_9", "window_boss_1"}},
    };
    for (const auto& [level, pictures] : levels) {
        test::Player game;
        game.toLevel(level);
        game.waitForTheBoard();
        EXPECT_THAT(picturesOf(game), testing::IsSupersetOf(pictures)) << level;
    }
}

}  // namespace
