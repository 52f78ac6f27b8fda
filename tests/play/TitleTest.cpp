// Covers TitleSignIn, TitleScreenUIElement, Scenery and NeonSign.
#include "features/social/identity/SIWAManager.h"
#include "features/title/Actor.h"
#include "runtime/display/Image.h"
#include "runtime/sound/SoundSystem.h"
#include "services/device/HostMachine.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "support/Game.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

using namespace game;

namespace {

test::GameOptions withFeatures(std::initializer_list<rt::Value::Member> features) {
    return {.documents = {{"FeaturesConfig", rt::Value::object(features)}}};
}

std::string textureOf(rt::DisplayObject* image) {
    return image ? dynamic_cast<rt::Image&>(*image).texture().name().text() : "nothing";
}

void tapWhenThere(test::Game& game, std::string_view name) {
    ASSERT_TRUE(game.waitFor(name)) << name;
    game.wait(0.6);  // until the popup has slid in
    game.tap(name);
}

int coins() {
    return Singleton::user().getCurrencyBalance("coins");
}

}  // namespace

TEST(Title, speaks_each_of_the_eight_languages) {
    const std::pair<const char*, const char*> cases[] = {
        {"en-US", "Sign in"}, {"de-DE", "Anmelden"}, {"fr-FR", "Connexion"}, {"es-ES", "Entrar"},
        {"pt-BR", "Entrar"},  {"ru-RU", "Войти"},    {"ja-JP", "ログイン"},  {"ko-KR", "로그인"}};
    for (const auto& [locale, signIn] : cases) {
        test::Game game({.launch = {.language = locale}});
        game.toTitle();
        game.wait(2);
        EXPECT_EQ(game.textOf("fbButton"), signIn);
        EXPECT_EQ(textureOf(game.find("logo")) == "gamelogo", locale != std::string("ru-RU"));
        game.toHub();
        EXPECT_THAT(game.complaints(), testing::IsEmpty()) << locale;
    }
}

TEST(Title, wears_the_picture_of_the_season) {
    const std::pair<const char*, const char*> cases[] = {{"halloween2020", "splash_halloween_mobile"},
                                                         {"christmas2020", "splash_xmas_mobile"},
                                                         {"easter", "splash_original_mobile"}};
    for (const auto& [season, picture] : cases) {
        test::Game game(withFeatures({{"seasonal_skin", season}}));
        game.toTitle();
        EXPECT_EQ(textureOf(game.find("bg")), picture);
    }
}

TEST(Title, has_a_sign_whose_words_stutter_and_always_light_up_again) {
    test::Game game;
    game.toTitle();
    int darkFrames = 0, longestDark = 0;
    for (int frame = 0; frame < 60 * 60; ++frame) {
        game.runtime().step();
        ASSERT_TRUE(game.shows("neon_sign"));
        darkFrames = game.shows("neon_blue") ? 0 : darkFrames + 1;
        longestDark = std::max(longestDark, darkFrames);
    }
    EXPECT_THAT(longestDark, testing::AllOf(testing::Ge(3), testing::Le(9)));
}

TEST(Title, has_a_cast_that_walks_in_idles_and_cheers_when_tapped) {
    test::Game game;
    game.toTitle();
    const auto doing = [&](std::string_view name) {
        return dynamic_cast<Actor&>(*game.find(name)).doing().text();
    };
    EXPECT_STREQ(doing("rasko"), "walk");
    game.wait(3);
    EXPECT_STREQ(doing("rasko"), "idle");
    game.tap("bibbo");
    EXPECT_STREQ(doing("bibbo"), "happy");
}

TEST(Title, has_music_that_plays_on_at_home_and_buttons_that_click) {
    test::Game game;
    game.toTitle();
    rt::SoundSystem& sound = game.runtime().get<rt::SoundSystem>();
    game.wait(200);
    EXPECT_TRUE(sound.group("music").isPlaying(Sounds::MUSIC_TITLE_MUSIC));
    EXPECT_FALSE(sound.group("sounds").isPlaying(Sounds::SOUND_BUTTON_PRESS));

    game.toHub();
    EXPECT_TRUE(sound.group("sounds").isPlaying(Sounds::SOUND_BUTTON_PRESS));
    EXPECT_TRUE(sound.group("music").isPlaying(Sounds::MUSIC_TITLE_MUSIC));
}

TEST(Title, fills_a_window_of_any_shape_and_keeps_its_logo_and_buttons_inside) {
    test::Game game;
    game.toTitle();
    game.wait(3);
    for (const auto& [width, height] :
         {std::pair{1920, 1080}, {540, 1200}, {768, 1024}, {2520, 1080}, {640, 1136}}) {
        SCOPED_TRACE(width);
        game.resize(width, height);
        const rt::Rect stage = rt::Rect::of(game.stage().size());
        EXPECT_EQ(game.find("bg")->globalBounds().intersected(stage), stage);
        for (const char* name : {"logo", "playNotLoginButton", "fbButton"}) {
            const rt::Rect box = game.find(name)->globalBounds();
            EXPECT_TRUE(stage.contains(box.origin()) && stage.contains({box.right(), box.bottom()})) << name;
            EXPECT_NEAR(box.center().x, stage.center().x, 1) << name;
        }
        EXPECT_NEAR(game.find("glow")->globalBounds().center().y,
                    game.find("playNotLoginButton")->globalBounds().center().y, 1);
    }
}

TEST(Title, asks_before_the_back_key_quits_and_ignores_it_while_loading) {
    test::Game game;
    game.press(rt::Key::Back);
    game.press(rt::Key::Back);
    game.toTitle();
    EXPECT_FALSE(game.shows("Quit_button"));

    game.press(rt::Key::Back);
    game.wait(1);
    game.press(rt::Key::Back);
    game.wait(1);
    EXPECT_FALSE(game.shows("Quit_button"));
    EXPECT_FALSE(game.runtime().quitting());

    game.press(rt::Key::Back);
    game.press("Quit_button");
    game.wait(1);
    EXPECT_TRUE(game.runtime().quitting());
}

TEST(Title, catches_up_a_player_who_waited_for_the_next_world) {
    for (const auto& [mapLevel, expected] : {std::pair{20, 21}, {19, 19}}) {
        test::Game game({.documents = {{"GameConfig", rt::Value::object({{"maxEmbeddedEpisode", 2}})}}});
        Singleton::gs().edit({"maxLevel"}, 21);
        Singleton::gs().edit({"currentMapLevel"}, mapLevel);
        game.toTitle();
        EXPECT_EQ(Singleton::user().currentMapLevel(), expected);
    }
}

TEST(PrivacyNotice, comes_before_the_title_when_it_is_due_and_never_again) {
    const struct {
        const char* locale;
        bool online, switchedOn, due;
    } cases[] = {{"en_US", true, true, true},
                 {"de_DE", true, false, false},
                 {"de_DE", false, false, true},
                 {"en_US", false, true, false}};
    for (const auto& [locale, online, switchedOn, due] : cases) {
        SCOPED_TRACE(testing::Message() << locale << online << switchedOn);
        test::GameOptions options = withFeatures({{"show_privacy_policy", switchedOn}});
        options.launch = {.launchVars = rt::Value::object({{"fb_user_locale", locale}})};
        test::Game game(options);
        HostMachine::instance().setNetworkLink(online);
        game.wait(2);
        game.press(rt::Key::Back);
        game.wait(1);
        ASSERT_EQ(game.shows("okButton"), due);
        if (!due) continue;

        EXPECT_FALSE(game.shows("logo"));
        game.tap("okButton");
        game.toTitle();
        game.wait(3);
        game.restart();
        HostMachine::instance().setNetworkLink(online);
        game.toTitle();
    }
}

TEST(SigningIn, pays_its_coins_once_and_leaves_a_title_with_one_button) {
    test::Game game;
    game.toTitle();
    EXPECT_EQ(game.textOf("fbIncentive"), "+25");
    tapWhenThere(game, "fbButton");
    tapWhenThere(game, "PhoneSheet/login");
    ASSERT_TRUE(game.waitUntil([&] { return game.showsText("You're connected"); }));
    game.wait(1);
    game.press(rt::Key::Back);
    EXPECT_TRUE(game.waitUntil(Singleton::inited));
    EXPECT_EQ(coins(), 115);

    game.wait(3);
    game.restart();
    game.toTitle();
    EXPECT_TRUE(game.shows("playLoginButton"));
    EXPECT_FALSE(game.shows("fbButton") || game.shows("fbIncentive") || game.shows("playNotLoginButton"));

    Singleton::gs().setSocialId({});
    game.wait(3);
    game.restart();
    game.toTitle();
    EXPECT_FALSE(game.shows("fbIncentive"));
    tapWhenThere(game, "fbButton");
    tapWhenThere(game, "PhoneSheet/login");
    tapWhenThere(game, "okButton");
    EXPECT_EQ(coins(), 115);
}

TEST(SigningIn, pays_whoever_closes_the_game_while_it_connects) {
    test::Game game;
    game.toTitle();
    tapWhenThere(game, "fbButton");
    tapWhenThere(game, "PhoneSheet/login");
    ASSERT_TRUE(game.waitUntil([] { return Singleton::gs().socialId() != ""; }));
    game.restart();
    game.toTitle();
    EXPECT_EQ(coins(), 115);
}

TEST(SigningIn, when_cancelled_starts_the_game_without_coins) {
    test::Game game;
    tapWhenThere(game, "fbButton");
    game.find("fbButton")->send(rt::TRIGGERED);  // a second press must not start another login
    EXPECT_EQ(FLPopUpManager::getAllPopUps().size(), 1u);
    tapWhenThere(game, "PhoneSheet/cancel");
    game.wait(5);
    EXPECT_TRUE(game.showsText("Not signed in"));
    EXPECT_EQ(game.screen(), "") << "the level would come up over the message";
    tapWhenThere(game, "GenericImagePopup/okButton");
    EXPECT_TRUE(game.waitUntil(Singleton::inited));
    EXPECT_EQ(coins(), 90);
}

TEST(SigningIn, where_apple_offers_it_too_promises_no_coins_and_asks_first) {
    test::Game game({.launch = {.language = "en-US", .platform = "ios"}});
    Singleton::siwaManager().available = true;
    game.toTitle();
    EXPECT_FALSE(game.shows("fbIncentive"));
    tapWhenThere(game, "fbButton");
    tapWhenThere(game, "SaveYourProgressPopup/fbButton");
    EXPECT_TRUE(game.waitFor("PhoneSheet/login"));
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST(SigningIn, offline_says_so_and_stays_on_the_title) {
    test::Game game;
    game.toTitle();
    HostMachine::instance().setNetworkLink(false);
    tapWhenThere(game, "fbButton");
    EXPECT_TRUE(game.showsText("No connection"));
    tapWhenThere(game, "okButton");

    HostMachine::instance().setNetworkLink(true);
    tapWhenThere(game, "fbButton");
    EXPECT_TRUE(game.waitFor("PhoneSheet/login"));
}
