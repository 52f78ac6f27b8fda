// Most of the game's memory is used by texture layers. If this test fails, some frame needs more pictures
// than fit into the usual layers, and takes a spare one: split or shrink a scene.
#include "runtime/files/Folder.h"
#include "runtime/paint/TexturePage.h"
#include "services/bus/NotificationType.h"
#include "support/Game.h"

#include <gtest/gtest.h>

TEST(Memory, no_screen_needs_a_spare_texture_layer) {
    test::Game game({.ground = {.windowSize = {1920, 1080}}, .launch = {.language = "ja-JP"}});
    if (game.runtime().package().read("art.scale") != "1") GTEST_SKIP() << "sharper art has a larger array";
    const auto watchUntil = [&](std::initializer_list<std::string_view> names) {
        const auto hasCome = [&] {
            game.wait(0.2);
            game.runtime().paint();
            return std::ranges::any_of(names, [&](std::string_view name) { return game.waitFor(name, 0); });
        };
        ASSERT_TRUE(game.waitUntil(hasCome, 60)) << *names.begin();
    };

    watchUntil({"playNotLoginButton"});
    for (const int level : {3, 5, 9, 11, 14, 16, 20}) {
        game.toHub(level);
        watchUntil({"nextLevelButton"});
        game.tap("nextLevelButton");
        watchUntil({"button_next"});
        game.tap("button_next");
        ASSERT_TRUE(game.waitUntil([&] { return game.shows("afterimage"); }));
        game.picture();  // draws the still picture of the hub; until then, the hub's pages cannot be freed
        watchUntil({"board"});
        game.command("autoplay");
        watchUntil({"buttonMap", "giveUpButton", "spinButton"});
        game::bus().send(game::NotificationType::FORCE_CLOSE_POPUPS);
        game.picture();  // draws the still picture of the level, so that the level's pages can be freed
        EXPECT_EQ(game.runtime().stats().textureLayers, rt::PageStore::USUAL_LAYERS) << "level " << level;
    }
}
