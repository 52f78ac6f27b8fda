// Covers AudioSettingsPopup.
#include "board/definitions/LevelDef.h"
#include "data/formats/Json.h"
#include "features/settings/HelpDesk.h"
#include "features/settings/HowToPlay.h"
#include "features/settings/MainMapSettingsRevampPopup.h"
#include "features/social/identity/GoogleServicesManager.h"
#include "features/store/platform/StoreWrapper.h"
#include "services/BuildConfig.h"
#include "services/ServicesManager.h"
#include "services/bus/SocialNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/Helpshift.h"
#include "services/gs/GS.h"
#include "services/player/GameSetting.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/Services.h"
#include "support/Tutorials.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using test::Player;
using testing::ElementsAre;
using testing::StartsWith;

struct Browser {
    std::vector<std::string> opened;
    rt::LogListener log{[this](auto, auto, std::string_view line) {
        if (line.starts_with("Opening ")) opened.emplace_back(line.substr(8));
    }};
};

// The home page reports at once that there is no network.
void goOffline(Player& game) {
    Singleton::setNetworkAvailable(false);
    game.press("NetworkUnavailablePopup/okButton");
    game.wait(1);
}

TEST(Settings, switches_work_offline_and_come_back_as_they_were_left) {
    Player game;
    game.toHub(8);
    game.wait(6);  // until the arrival is over, because an arrival without a network shows another message
    goOffline(game);
    game.press("settingsButton");
    game.press("setting_music_on_button");
    game.press("setting_volume_on_button");
    game.press("setting_volume_off_button");
    game.wait(3);

    game.restart();
    game.toLevel(3);
    game.waitForTheBoard();
    game.press("qz_settings");
    EXPECT_TRUE(game.waitFor("setting_music_off_button", 2));
    EXPECT_TRUE(game.shows("setting_volume_on_button"));
    EXPECT_FALSE(game.shows("setting_music_on_button"));
}

TEST(Settings, a_save_of_the_first_release_is_read_and_a_muted_build_leaves_it_alone) {
    test::Services game;
    Singleton::gs().persist("GameSetting", 0, rt::Value::object({{"_soundOn", false}}));
    const GameSetting& setting = Singleton::gameSetting();
    EXPECT_TRUE(setting.musicOn() && !setting.soundOn() && setting.vibrateOn());
    Singleton::buildConfig().MUTE_AUDIO = true;
    EXPECT_FALSE(setting.musicOn());
    Singleton::buildConfig().MUTE_AUDIO = false;
    EXPECT_TRUE(setting.musicOn());
}

TEST(Settings, each_phone_has_its_own_buttons) {
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"android", {"gpOff", "deleteAccountAndroid"}}, {"ios", {"btnRestore"}}, {"amazon", {}}};
    for (const auto& [platform, expected] : cases) {
        Player game({.launch = {.platform = platform}});
        game.toHub(8);
        game.open<MainMapSettingsRevampPopup>();
        std::vector<std::string> shown;
        for (const char* name : {"gpOn", "gpOff", "gp_achievements", "deleteAccountAndroid", "Siwa_button",
                                 "deleteAccount", "GDPR", "btnRestore", "subscriptionIcon"})
            if (game.shows(name)) shown.push_back(name);
        EXPECT_EQ(shown, expected) << platform;
    }
}

TEST(Settings, restore_asks_the_phones_store_and_is_offered_only_online) {
    Player game({.launch = {.platform = "ios"}});
    game.toHub(8);
    game.open<MainMapSettingsRevampPopup>();
    int answers = 0;
    const auto ear = rt::make<test::Probe>();
    for (const auto& answer : {StoreEvent::RESTORE_SUCCESS, StoreEvent::RESTORE_FAIL})
        ear->on(*StoreWrapper::store(), answer, [&] { ++answers; });
    game.press("btnRestore");
    EXPECT_TRUE(game.waitUntil([&] { return answers == 1; }, 5));

    Singleton::setNetworkAvailable(false);
    test::bus().send(ACTIVATE);
    EXPECT_FALSE(game.shows("btnRestore"));
}

TEST(Settings, links_open_their_pages_and_offline_only_say_so) {
    Player game({.documents = {{"FeaturesConfig", rt::parseJson(R"({"helpshift_enabled": false})")}}});
    game.toHub(8);
    game.open<MainMapSettingsRevampPopup>();
    Browser browser;
    for (const char* link : {"termsButton", "privacy", "setting_support_button"}) game.press(link);
    EXPECT_THAT(browser.opened, ElementsAre(StartsWith("https://hollowmere.example/terms?"),
                                            "https://hollowmere.example/privacy",
                                            StartsWith("https://hollowmere.example/support?")));

    const auto expectNoConnection = [&game](const char* button) {
        game.press(button);
        game.wait(1);
        EXPECT_TRUE(game.showsText("No connection")) << button;
        game.press(rt::Key::Back);
    };
    goOffline(game);
    for (const char* button : {"termsButton", "privacy", "setting_support_button", "btnPromo",
                               "Facebook_button", "gpOff", "deleteAccountAndroid"})
        expectNoConnection(button);
    Singleton::setNetworkAvailable(true);
    expectNoConnection("btnPromo");  // the button's campaign has not arrived
    EXPECT_EQ(browser.opened.size(), 3u);
}

TEST(Settings, signing_in_closes_them_and_signing_out_does_not) {
    Player game;
    game.toHub(8);
    game.open<MainMapSettingsRevampPopup>();
    game.press("Facebook_button");
    game.press("PhoneSheet/login");
    game.wait(3);
    EXPECT_FALSE(game.shows("Facebook_button"));

    game.open<MainMapSettingsRevampPopup>();
    EXPECT_EQ(game.textOf("facebookText"), "Disconnect");
    EXPECT_EQ(HelpDesk::conversationAboutThePlayer().customIssueFields().at("facebook_connected").value,
              "true");
    game.press("Facebook_button");
    EXPECT_EQ(game.textOf("facebookText"), "Connect");

    const auto fields = HelpDesk::conversationAboutThePlayer().customIssueFields();
    EXPECT_EQ(fields.at("facebook_id").value, "Guest");
    EXPECT_EQ(fields.at("game_level").value, "8");
    EXPECT_EQ(rt::parseJson(fields.at("extra_data").value),
              rt::parseJson(R"({"coins": 115, "pregame": {}, "ingame": {}})"));
}

TEST(Settings, connect_on_the_web_page_too) {
    Player game({.launch = {.platform = "web"}});
    game.toHub(8);
    game.open<MainMapSettingsRevampPopup>();
    game.press("Facebook_button");
    game.wait(3);
    game.open<MainMapSettingsRevampPopup>();
    EXPECT_EQ(game.textOf("facebookText"), "Disconnect") << game.tree();
}

TEST(Settings, awards_open_at_one_tap_also_for_whoever_signs_in_for_them) {
    Player game;
    game.toHub(8);
    Singleton::service<GoogleServicesManager>().unlockAchievement("hollowmere-world-2");
    game.open<MainMapSettingsRevampPopup>();
    game.press("gpOff");
    game.press("PhoneSheet/signIn");
    game.wait(1);
    EXPECT_TRUE(game.showsText("Windfall Orchard")) << "what was earned without an account is there too";
    game.press("PhoneSheet/close");
    EXPECT_TRUE(game.waitFor("gp_achievements"));
}

TEST(Settings, the_back_key_at_home_asks_before_it_leaves) {
    Player game;
    game.toHub(8);
    game.wait(2);
    game.press(rt::Key::Back);
    game.press("continueGameBtn");
    game.wait(1);
    EXPECT_FALSE(game.runtime().quitting());
    game.press(rt::Key::Back);
    game.press("exitGameBtn");
    EXPECT_TRUE(game.runtime().quitting());
}

TEST(LevelSettings, open_once_and_in_a_tutorial_only_where_it_allows) {
    Player game;
    game.toLevel(1);
    game.waitForTheBoard();
    const auto popupsAfterPause = [&] {
        test::bus().send(FORCE_PAUSE);
        game.wait(1);
        return FLPopUpManager::getAllPopUps().size();
    };
    test::beginTutorial();
    EXPECT_EQ(popupsAfterPause(), 0u);
    game.command("tutorialAllowSettings");
    EXPECT_EQ(popupsAfterPause(), 1u);
    EXPECT_EQ(popupsAfterPause(), 1u);
    EXPECT_FALSE(game.the<ContainerButton>("setting_home_button").enabled()) << "there is no home yet";
    EXPECT_FALSE(game.shows("setting_help_button"));
    Singleton::buildConfig().LEVEL_MAP_DEV_MODE = true;
    EXPECT_EQ(popupsAfterPause(), 2u);
}

TEST(LevelSettings, how_to_play_repeats_the_cards_met_so_far_but_no_gift) {
    Player game({.documents = {{"FTUEConfig", rt::parseJson(R"({"levels": {
        "2": {"ftue": "lineMatchFtue"}, "4": {"ftue": "AwardBoostersFtue"}, "6": {"ftue": "xMatchFtue"},
        "8": {"ftue": "bossFtue"}}})")}}});
    game.toLevel(7);
    game.waitForTheBoard();
    const test::Recorder ear(START_GAME_SLIDER_END_CALLBACK);
    const auto replay = [&] {
        game.press("qz_settings");
        game.press("setting_help_button");
        game.wait(1.5);
    };
    replay();
    for (const std::string card : {"lineMatchFtue", "xMatchFtue"}) {
        game.press(card + "/continue");
        game.wait(1);
    }
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());

    replay();
    game.press(rt::Key::Back);
    game.wait(1);
    test::bus().send(FTUE_POPUP_BUTTON_TRIGGERED);
    game.wait(1);
    EXPECT_FALSE(game.shows("miniBoard"));
    EXPECT_THAT(ear.heard, testing::IsEmpty());
}

TEST(PrivacyNotice, links_work_offline_and_a_forced_close_is_no_acceptance) {
    Player game({.documents = {{"FeaturesConfig", rt::parseJson(R"({"show_privacy_policy": true})")}}});
    ASSERT_TRUE(game.waitFor("ppButton"));
    Singleton::setNetworkAvailable(false);
    Browser browser;
    game.press("ppButton");
    game.press("tosButton");
    EXPECT_THAT(browser.opened, ElementsAre(testing::HasSubstr("privacy"), testing::HasSubstr("terms")));
    test::bus().send(FORCE_CLOSE_POPUPS);
    game.toTitle();
    EXPECT_FALSE(Singleton::user().privacyPolicyAccepted());
}

}  // namespace
