#include "data/formats/Json.h"
#include "services/config/ThemeManager.h"
#include "support/Game.h"
#include "support/Subscriber.h"

#include <gmock/gmock.h>

using namespace game;

static test::GameOptions inSeason(std::string_view season) {
    return {.documents = {{"FeaturesConfig", rt::Value::object({{"seasonal_skin", season}})}}};
}

TEST(Themes, halloween_decorates_the_level_and_nothing_else) {
    test::Game game(inSeason(ThemeManager::HALLOWEEN));
    game.toLevel(5);
    for (const rt::Size window : {rt::Size{640, 1136}, rt::Size{1600, 900}}) {
        game.resize(int(window.width), int(window.height));
        game.wait(9);
        ASSERT_TRUE(game.shows("pumpkin_left") && game.shows("pumpkin_right") && game.shows("spider_right"));
        const rt::Rect pumpkin = game.find("pumpkin_right")->globalBounds();
        EXPECT_NEAR(pumpkin.x + pumpkin.width, game.stage().stageWidth(), 1);
    }
    game.toHub(5);
    EXPECT_FALSE(game.shows("spider_right"));
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST(Themes, a_season_that_has_no_sheet_leaves_the_level_as_it_is) {
    test::Game game(inSeason("easter"));
    game.toLevel(5);
    game.wait(5);
    EXPECT_EQ(Singleton::themeManager().currentSeasonalName(), "");
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

// Replaces the game's SubscriptionManager: it has the same name, and the test creates it first.
struct Member : test::Subscriber {
    static constexpr rt::Name NAME = SubscriptionManager::NAME;
};

TEST(Themes, a_subscriber_gets_the_golden_colours_and_the_pictures_of_the_listed_zones) {
    test::Game game;
    game.toTitle();
    test::Subscriber::grant(rt::parseJson(R"({"zones": {"hearth": true}})"));
    game.restart();
    Singleton::service<Member>();
    game.toHub(5);
    game.wait(2);

    const ThemeManager& theme = Singleton::themeManager();
    EXPECT_STREQ(dynamic_cast<rt::Image&>(*game.find("actualHeart")).texture().name().text(), "heart_vip");
    EXPECT_STREQ(theme.getThemedTexture("topHud").name().text(), "hud_pill");
    EXPECT_EQ(theme.getThemedColor("glow"), ThemeManager::getColorOf(ThemeManager::VIP, "glow"));
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}
