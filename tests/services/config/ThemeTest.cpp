/*
 * Checks what a season chosen by the backend's configuration changes: textures, armatures and the
 * decorations around a level. Each test sends the configuration first and then asks ThemeManager,
 * which falls back to the ordinary look wherever the season has nothing of its own. Decorations
 * are added for a given height and taken away again by a separate call.
 */
#include "services/config/ThemeManager.h"
#include "support/Services.h"

#include <gtest/gtest.h>

using namespace game;

// No picture is loaded here. The marks on the placeholders show which pictures were requested.
static constexpr const char* HALLOWEEN = R"({
    "FeaturesConfig": {"seasonal_skin": "halloween2020", "subtle_missing_texture": true},
    "ThemeConfig": {"themes": {"halloween2020": {"hearth": ["heart_spooky"], "glow": 1}}}})";

TEST(Theme, a_season_without_its_sheet_does_not_show) {
    test::Services game;
    game.backendSends(R"({"FeaturesConfig": {"seasonal_skin": "winter2021", "subtle_missing_texture": true},
        "ThemeConfig": {"themes": {"winter2021": {"hearth": ["heart_frosty"]}}}})");
    // The season is configured and even names a heart of its own, but without its sheet the
    // ordinary names must come back and no decoration may be added. Only Season::Anyway still
    // tells which season was asked for.
    ThemeManager& theme = Singleton::themeManager();
    theme.gameWindowDecorAdd(400);

    EXPECT_EQ(theme.currentSeasonalName(), "");
    EXPECT_EQ(theme.currentSeasonalName(ThemeManager::Season::Anyway), "winter2021");
    EXPECT_STREQ(theme.getThemedTexture("hearth").name().text(), "heart");
    EXPECT_EQ(theme.getBoosterArmature("row_breaker"), "horizontal_booster");
    EXPECT_EQ(game.stage().numChildren(), 0);
}

TEST(Theme, a_season_changes_the_textures_that_it_has_and_decorates_the_level) {
    test::Services game;
    game.backendSends(HALLOWEEN);
    ThemeManager& theme = Singleton::themeManager();

    EXPECT_STREQ(theme.getThemedTexture("hearth").name().text(), "heart_spooky");
    EXPECT_STREQ(theme.getThemedTexture("topHud").name().text(), "hud_pill");
    // The theme's 1 for "glow" does not replace the base colour.
    EXPECT_EQ(theme.getThemedColor("glow"), ThemeManager::getColorOf(ThemeManager::BASE, "glow"));

    EXPECT_EQ(theme.getBoosterArmature("row_breaker"), "halloween_horizontal_booster");
    // The fallback is decided for each booster: the row breaker has a seasonal armature, the
    // column breaker does not.
    EXPECT_EQ(theme.getBoosterArmature("column_breaker"), "vertical_booster");

    auto& counter = game.stage().add<rt::Container>();
    theme.gameWindowDecorAdd(400, &counter);
    const rt::Rect pumpkin = counter.find("pumpkin_right")->bounds();
    EXPECT_FLOAT_EQ(pumpkin.x + pumpkin.width, game.stage().stageWidth());
    // Four fifths of the pumpkin stand above the given height: one 100 high would start at 320 and
    // reach down to 420.
    EXPECT_FLOAT_EQ(pumpkin.y + 0.8f * pumpkin.height, 400);
    EXPECT_TRUE(game.shows("spider_right"));

    theme.gameWindowDecorRemove();
    // Removal empties the container that was passed in but leaves the container itself to its
    // owner.
    EXPECT_EQ(counter.numChildren(), 0);
    EXPECT_FALSE(game.shows("spider_right"));
}
