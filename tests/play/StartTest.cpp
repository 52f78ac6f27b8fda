#include "app/Showcase.h"
#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/DeepLink.h"
#include "features/store/ConfirmedPayments.h"
#include "runtime/files/Folder.h"
#include "runtime/sound/SoundSystem.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/ScreenID.h"
#include "services/ServicesManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationType.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/TestServer.h"

#include <filesystem>
#include <gmock/gmock.h>

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The packed content, which the tests damage.
class Package {
public:
    Package() {
        std::filesystem::copy(rt::folderNearProgram("package"), _place.path(),
                              std::filesystem::copy_options::recursive);
    }

    void replace(std::string_view file, std::string_view bytes) { EXPECT_FALSE(_files.write(file, bytes)); }
    void remove(std::string_view file) { EXPECT_FALSE(_files.remove(file)); }
    void removeDocument(std::string_view bundle, std::string_view name) {
        editDocument(bundle, name, [](const rt::Value&) { return rt::Value(); });
    }
    void editDocument(std::string_view bundle, std::string_view name,
                      const std::function<rt::Value(const rt::Value&)>& change) {
        std::string kept;
        for (rt::Value document : rt::readAmf3Sequence(rt::uncompress(*_files.read(bundle)))) {
            if (document["fileName"] == name) document = change(document);
            if (!document.isNothing()) kept += rt::writeAmf3(document);
        }
        replace(bundle, rt::compress(kept));
    }
    test::GameOptions options() const { return {.ground = {.packageFolder = _place.path()}}; }

private:
    test::TempFolder _place;
    rt::Folder _files{_place.path(), rt::Folder::Access::ReadWrite};
};

constexpr std::string_view DOCUMENTS = "JSONData/JSONData.data", LAYOUTS = "JSONData/Layouts.data";

}  // namespace

TEST(Start, leads_a_new_player_from_the_splash_over_the_title_into_level_1) {
    test::Game game;
    EXPECT_TRUE(game.shows("splash"));

    game.toTitle();
    EXPECT_FALSE(game.shows("splash"));
    EXPECT_EQ(game.screen(), "");

    game.pressPlay();
    EXPECT_EQ(game.screen(), ScreenID::GAME_MAIN_SCREEN);
    EXPECT_FALSE(game.shows("titleScreen"));
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST(Start, leads_everybody_else_home) {
    test::Game game;
    game.toTitle();
    Singleton::gs().edit({"levels", "1", "score"}, 900);
    game.pressPlay();
    EXPECT_EQ(game.screen(), ScreenID::MAIN_MAP_SCREEN);
    EXPECT_EQ(game.textOf("coinsText"), "90");
}

TEST(Start, may_be_cut_short_in_any_frame_and_leaves_nothing_behind) {
    test::Game game;
    for (int frames = 0; !game.shows("playNotLoginButton"); ++frames) {
        game.restart();
        game.wait(frames * rt::Runtime::FRAME_SECONDS);
        ASSERT_LT(frames, 45) << "the title takes too many frames";
    }
}

TEST(Start, reports_each_of_its_steps_once_and_in_order) {
    test::Game game;
    const auto probe = rt::make<test::Probe>();
    std::vector<int> steps;
    std::vector<std::string> times;
    probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const rt::Value& entry) {
        if (entry["event"] == "GAME_TUTORIALSTEP") steps.push_back(entry["hm_ftue_num"].toInt());
        if (entry["event"] == "APP_TIMESPAN") times.push_back(entry["item_id"].toString());
    });
    game.pressPlay();
    EXPECT_THAT(steps, ElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
    EXPECT_EQ(times.at(0), "GameStart_PlayEnabled");
}

TEST(Start, describes_each_platform_to_the_backend) {
    const struct {
        std::string platform;
        std::string_view name, forDLC, vendor, store;
        rt::Value osVersion;
    } cases[] = {{"android", "android", "android", "GOOGLE", "android", "13"},
                 {"amazon", "amazon", "android", "AMAZON", "amazon", "13"},
                 {"ios", "ios", "ios", "APPLE", "ios", "13"},
                 {"desktop", "desktop", "desktop", "", "blahh", "emulator"},
                 {"web", "desktop", "desktop", "", "blahh", "browser"}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.platform);
        test::Game game({.launch = {.language = "en-US", .platform = expected.platform}});
        game.toHub();
        EXPECT_EQ(PlatformUtil::getPlatform(), expected.name);
        EXPECT_EQ(PlatformUtil::getPlatformForDLC(), expected.forDLC);
        EXPECT_EQ(Singleton::gameConfig().VENDOR, expected.vendor);
        EXPECT_EQ(Singleton::buildConfig().RATINGS_ENABLE, expected.platform != "amazon");
        EXPECT_EQ(Singleton::gsDescriptor()["store"].text(), expected.store);
        EXPECT_EQ(Singleton::gsDescriptor()["osVersion"], expected.osVersion);
        EXPECT_FALSE(Singleton::gsDescriptor().has("reset"));
    }
}

TEST(Start, knows_its_device_again_and_begins_afresh_after_the_marker) {
    test::Game game;
    game.toHub(3);
    game.wait(3);
    const rt::Value device = Singleton::gsDescriptor()["deviceIdentifier"];

    game.restart();
    game.runtime().random().next();
    game.pressPlay();
    EXPECT_EQ(Singleton::gsDescriptor()["deviceIdentifier"], device);
    EXPECT_EQ(game.textOf("nextLevelButton"), "Level 3");

    ASSERT_FALSE(game.runtime().storage().write("reset.data", "\3"));
    game.restart();
    game.pressPlay();
    EXPECT_EQ(game.screen(), ScreenID::GAME_MAIN_SCREEN);
}

TEST(Start, tells_a_first_run_from_an_update_and_from_any_other) {
    test::Game game;
    const std::pair<const char*, const char*> runs[] = {
        {"1.0", "IN"}, {"1.0", "NONE"}, {"1.1", "UP"}, {"1.1", "NONE"}};
    for (const auto& [version, expected] : runs) {
        const auto probe = rt::make<test::Probe>();
        std::string sessionType;
        int updates = 0;
        probe->on(bus(), NotificationType::APP_VERSION_CHANGED, [&] { ++updates; });
        probe->on(Singleton::trackingManager(), TrackingManager::RECORDED,
                  [&](const rt::Value& entry) { sessionType += entry["session_type"].text(); });
        Singleton::gameConfig().VERSION = version;
        game.toHub();
        game.wait(3);
        EXPECT_EQ(sessionType, expected) << version;
        EXPECT_EQ(updates, sessionType == "UP");
        game.restart();
    }
}

TEST(Start, counts_itself_for_each_quantity_sale) {
    test::Game game;
    game.toTitle();
    Singleton::user().setFeatureData("SessionQuantitySale", "sales.lemons", 4);
    game.wait(3);
    game.restart();
    game.toTitle();
    EXPECT_EQ(Singleton::user().getFeatureData("SessionQuantitySale", "sales.lemons"), 5);
}

TEST(Start, remembers_which_web_payments_were_granted) {
    test::Game game;
    for (int starts = 0; starts < 2; ++starts) {
        game.toTitle();
        Singleton::gs().serverEvents().send(
            ConfirmedPayments::PAYMENT_CONFIRMED,
            rt::parseJson(R"({"id": "7", "items": [{"product": "coins_1"}]})"));
        EXPECT_EQ(Singleton::user().getCurrencyBalance("coins"), 190);
        game.wait(3);
        game.restart();
    }
}

TEST(Worlds, that_came_later_count_up_to_the_first_gap) {
    const std::pair<std::vector<int>, int> cases[] = {
        {{31, 32, 34}, 32}, {{32}, 30}, {{31, 32, 33, 34, 35, 36}, 35}};
    for (const auto& [present, reachable] : cases) {
        Package package;
        for (int world : present) {
            package.replace("levels/episode_" + std::to_string(world) + ".zobj", "");
            package.replace("spritesheets/window_bg_" + std::to_string(world) + ".png", "");
        }
        test::GameOptions options = package.options();
        options.documents["GameConfig"] =
            rt::Value::object({{"maxEmbeddedEpisode", 30}, {"maxOTAEpisodes", 35}});
        test::Game game(options);
        game.toHub();
        EXPECT_EQ(Singleton::gameConfig().maxEpisodes(), reachable);
        EXPECT_EQ(Singleton::user().maxLevel(), reachable * 20);
    }
}

TEST(OpeningAddress, acts_only_on_support_and_on_our_own_links) {
    test::Game game;
    game.toTitle();
    const auto probe = rt::make<test::Probe>();
    std::vector<std::string> effects;
    probe->on(bus(), NotificationType::DEEP_LINK_EXECUTE,
              [&] { effects.push_back(DeepLinkCommand::getInstance().getValue("action")); });
    const rt::LogListener log([&](rt::LogLevel, std::string_view, std::string_view line) {
        if (line.starts_with("Opening")) effects.emplace_back(line);
    });

    for (const char* url :
         {"", "https://elsewhere.example/", "vantorQuenzel:/support/../x", "hollowmere://pier",
          "hollowmere://Hollowmere?action=store", "vantorquenzel:/support"})
        Singleton::vantorMobile().send(VantorMobileWrapper::EVENT_OPEN_URL, url);
    EXPECT_THAT(effects,
                ElementsAre("store", testing::AllOf(HasSubstr("/support?fbid=Guest&device=Window_13&"),
                                                    HasSubstr("%22coins%22%3A90"))));

    Singleton::setNetworkAvailable(false);
    PlatformUtil::sendToTerms();
    EXPECT_TRUE(game.showsText("No connection"));
    EXPECT_EQ(effects.size(), 2u);
}

TEST(PhoneSafeguards, keep_a_silent_loop_and_end_the_game_after_15_minutes_away_only_if_asked_for) {
    for (const bool asked : {false, true}) {
        Package package;
        const rt::Value shipped =
            rt::parseJson(*rt::Folder("content", rt::Folder::Access::ReadOnly).read("app.json"));
        if (asked)
            package.replace(
                "app.json",
                rt::toJson(rt::Value(shipped).set("silentSoundLoop", true).set("exitInBackground", true)));
        test::Game game(package.options());
        game.toHub();
        for (const int minutesAway : {14, 14, 16}) {
            game.runtime().enterBackground();
            for (int minute = 0; minute < minutesAway; ++minute) game.runtime().step(60);
            EXPECT_EQ(game.runtime().quitting(), asked && minutesAway > 15);
            game.runtime().enterForeground();
        }
        EXPECT_EQ(game.runtime().get<rt::SoundSystem>().group("silence").isPlaying("hm_sfx_piece_landing_01"),
                  asked);
    }
}

// On a web page the game saves on the server. If that is away at the start, it saves on the device.
TEST(WebPage, without_its_server_is_played_offline) {
    Package package;
    package.editDocument(DOCUMENTS, "GSDescriptorLive", [](rt::Value document) {
        return document.set("platform", "web").set("socialId", "fb7");
    });
    test::GameOptions options = package.options();
    options.launch.platform = "web";
    test::Player player(options);
    player.server().down();
    player.pressPlay();
    EXPECT_EQ(player.failure(), "");
    player.waitForTheBoard();
    player.winAndGoHome();
    EXPECT_TRUE(player.complainedOf("playing offline"));
    player.restart();
    player.pressPlay();
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 2);
}

TEST(BadPackage, stops_the_start_with_what_is_missing) {
    const struct {
        std::function<void(Package&)> damage;
        const char* message;
    } cases[] = {
        {[](Package& p) { p.removeDocument(DOCUMENTS, "GSDescriptorLive"); },
         "content/config/GSDescriptorLive.json"},
        {[](Package& p) { p.replace(DOCUMENTS, "not a bundle"); }, "JSONData"},
        {[](Package& p) { p.remove("app.json"); }, "no app.json"},
        {[](Package& p) { p.replace("app.json", "{\n  \"platform\" 1}"); }, "app.json:2"},
        {[](Package& p) { p.replace("app.json", R"({"platform": "toaster"})"); }, "toaster"},
    };
    for (const auto& [damage, message] : cases) {
        Package package;
        damage(package);
        test::Game game(package.options());
        game.wait(2);
        game.press(rt::Key::Back);
        game.runtime().enterBackground();
        game.runtime().enterForeground();
        EXPECT_THAT(game.failure(), HasSubstr(message));
        EXPECT_TRUE(game.showsText(message));
    }
}

TEST(BadPackage, is_named_in_the_log_and_played_all_the_same) {
    const struct {
        std::function<void(Package&)> damage;
        const char* complaint;
    } cases[] = {
        {[](Package& p) { p.removeDocument(DOCUMENTS, "FeaturesConfig"); }, "FeaturesConfig"},
        {[](Package& p) { p.removeDocument(DOCUMENTS, "GameConfig"); }, "GameConfig"},
        {[](Package& p) { p.removeDocument(LAYOUTS, "title_screen"); }, "title_screen"},
        {[](Package& p) { p.removeDocument(LAYOUTS, "title_pier"); }, "title_pier"},
        {[](Package& p) { p.removeDocument(LAYOUTS, "main_map_level_button_element"); },
         "main_map_level_button_element"},
        {[](Package& p) { p.replace("JSONData/TextConfig_en-US.data", "?"); }, "TextConfig_en-US"},
        {[](Package& p) { p.replace("JSONData/ParticleSystem.data", "?"); }, "ParticleSystem"},
        {[](Package& p) { p.replace("splashscreen/QZ_TitleScreenLayout.xml", "<"); }, "QZ_TitleScreenLayout"},
        {[](Package& p) { p.replace("levels/episode_1.zobj", "?"); }, "episode_1"},
        {[](Package& p) { p.remove("animations"); }, "orlo"},
        {[](Package& p) { p.remove("spritesheets"); }, "spritesheets/"},
    };
    for (const auto& [damage, complaint] : cases) {
        SCOPED_TRACE(complaint);
        Package package;
        damage(package);
        test::Game game(package.options());
        if (game.waitFor("okButton", 3)) game.tap("okButton");  // the message about a damaged file
        game.toHub();
        EXPECT_TRUE(game.complainedOf(complaint));
        game.tap("nextLevelButton");
        game.wait(5);
    }
}

TEST(Showcase, plays_without_a_window_and_leaves_its_pictures) {
    const test::TempFolder folder;
    const long objectsBefore = rt::liveObjects();
    runShowcase({.windowSize = {320, 568}, .packageFolder = rt::folderNearProgram("package")}, {},
                folder.path());

    const std::vector<std::string> files = rt::Folder(folder.path(), rt::Folder::Access::ReadOnly).list();
    EXPECT_THAT(files, testing::IsSupersetOf({"1-title.png", "2-level.png", "3-playing.png"}));
    EXPECT_THAT(files, testing::Contains(testing::EndsWith("-result.png")));
    EXPECT_EQ(rt::liveObjects(), objectsBefore);
}

TEST(Showcase, draws_a_key_of_its_own_in_each_player_s_folder) {
    const test::TempFolder pictures, ada, bo;
    std::set<std::string> keys;
    for (const std::string& folder : {ada.path(), bo.path()}) {
        runShowcase({.windowSize = {320, 568},
                     .packageFolder = rt::folderNearProgram("package"),
                     .storageFolder = folder},
                    {}, pictures.path());
        keys.insert(rt::Folder(folder, rt::Folder::Access::ReadOnly).read("device.key").value());
    }
    EXPECT_EQ(keys.size(), 2);
}
