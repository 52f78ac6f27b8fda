// Everything that reaches the application from outside: the window, the network, links, and uncaught errors.
#include "features/promotions/DeepLink.h"
#include "runtime/sound/SoundSystem.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationType.h"
#include "services/device/CrashUploader.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Campaign.h"
#include "support/Game.h"
#include "support/LoopbackServer.h"
#include "support/TestServer.h"
#include "ui/popups/FLPopUpManager.h"

#include <atomic>
#include <gmock/gmock.h>

using namespace game;

TEST(Minimising, silences_the_music_until_the_player_is_back) {
    test::Game game;
    game.toTitle();
    auto& sound = game.runtime().get<rt::SoundSystem>();
    sound.startRecording();
    const auto isAudible = [&] {
        game.wait(2);
        sound.takeRecording();
        game.wait(1);
        return std::ranges::any_of(sound.takeRecording(), [](auto sample) { return sample.left > 0.01f; });
    };
    EXPECT_TRUE(isAudible());
    game.runtime().enterBackground();
    EXPECT_FALSE(isAudible());
    game.runtime().enterForeground();
    EXPECT_TRUE(isAudible());
}

TEST(Minimising, opens_the_settings_of_a_level_only_on_android) {
    for (const std::string platform : {"android", "amazon", "ios", "desktop", "web"}) {
        test::Game game({.launch = {.language = "en-US", .platform = platform}});
        game.pressPlay();
        game.wait(8);
        game.runtime().enterBackground();
        game.runtime().enterForeground();
        EXPECT_EQ(game.waitFor("resumeButton", 2), platform == "android" || platform == "amazon") << platform;
    }
}

TEST(Minimising, keeps_the_title_up_and_the_game_begins_when_the_player_is_back) {
    test::Game game;
    game.toTitle();
    game.runtime().enterBackground();
    game.find("playNotLoginButton")->send(rt::TRIGGERED);
    game.wait(1);
    EXPECT_FALSE(Singleton::inited());
    game.runtime().enterForeground();
    EXPECT_TRUE(Singleton::inited());
}

TEST(Minimising, is_followed_by_a_new_look_for_the_server) {
    std::atomic<int> status = 503;
    const test::LoopbackServer server(
        [&](const std::string&) { return test::LoopbackServer::response(status, "policy"); });
    test::Game game({.launch = {.language = "en-US", .server = server.address()}});
    ASSERT_TRUE(game.waitUntil([] { return !Singleton::networkAvailable(); }));

    status = 200;
    game.runtime().enterBackground();
    game.runtime().enterForeground();
    EXPECT_TRUE(game.waitUntil(Singleton::networkAvailable));
}

TEST(NoConnection, is_over_as_soon_as_a_request_of_the_game_is_answered_again) {
    std::atomic<int> status = 503;
    const test::LoopbackServer server(
        [&](const std::string&) { return test::LoopbackServer::response(status, "policy"); });
    test::Game game({.launch = {.language = "en-US", .server = server.address()}});
    ASSERT_TRUE(game.waitUntil([] { return !Singleton::networkAvailable(); }));
    game.wait(60);
    EXPECT_FALSE(Singleton::networkAvailable());

    status = 200;
    EXPECT_TRUE(game.waitUntil(Singleton::networkAvailable, 120));
}

TEST(NoConnection, is_soon_over_if_only_the_look_for_the_server_had_failed) {
    test::Game game({.launch = {.language = "en-US", .server = "https://pier.example/"}});
    game.toHub();
    game.wait(30);
    game.server().trouble("crossdomain.xml", test::Status{503});
    game.runtime().enterBackground();
    game.runtime().enterForeground();
    game.wait(5);
    Singleton::user().addCurrency(5, "coins", User::Source::Earned);
    EXPECT_TRUE(game.waitUntil(Singleton::networkAvailable, 60));
}

TEST(BackKey, closes_a_campaign_and_nothing_else) {
    test::Game game;
    game.toHub();
    test::showCampaign();
    game.press(rt::Key::Back);
    game.wait(1);
    EXPECT_FALSE(Singleton::crmManager().hasPopup());
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
}

TEST(OpeningAddress, that_started_the_game_is_kept_for_whoever_acts_on_it) {
    test::Game game({.launch = {.language = "en-US", .url = "hollowmere://Hollowmere?action=store"}});
    game.toTitle();
    EXPECT_EQ(DeepLinkCommand::getInstance().getValue("action"), "store");
}

TEST(UncaughtError, is_uploaded_and_the_game_goes_on) {
    test::Game game;
    game.expectUncaughtErrors();
    game.toTitle();
    const auto probe = rt::make<test::Probe>();
    probe->after(0, [] { throw std::runtime_error("spilt juice"); });
    game.toHub();
    EXPECT_THAT(Singleton::crashUploader().lastError(), testing::HasSubstr("spilt juice"));
}

TEST(Backend, a_new_configuration_is_announced_on_the_bus) {
    test::Game game;
    game.toTitle();
    int announced = 0;
    const auto probe = rt::make<test::Probe>();
    probe->on(bus(), NotificationType::GS_CONFIG_CHANGE, [&] { ++announced; });
    Singleton::gs().setConfig(rt::Value::object());
    EXPECT_EQ(announced, 1);
}
