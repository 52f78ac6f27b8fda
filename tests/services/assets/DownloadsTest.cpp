#include "app/developer/popups/DLCViewPopup.h"
#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "runtime/display/Image.h"
#include "runtime/files/Folder.h"
#include "services/GameConfig.h"
#include "services/assets/AssetManager.h"
#include "services/assets/AssetSources.h"
#include "services/assets/DLC.h"
#include "services/assets/DLCManager.h"
#include "services/assets/FileDownloader.h"
#include "services/assets/Pictures.h"
#include "services/assets/WebP.h"
#include "services/device/phone/Phone.h"
#include "services/gs/GS.h"
#include "services/gs/live/DefaultDLC.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/TestServer.h"

#include <filesystem>
#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty;

const std::string MANIFEST = "dlc/android/worlds1/manifest.json";
const std::string PAGE = "spritesheets/window_bg_1-0.png", REGIONS = "spritesheets/window_bg_1-0.xml";

// Each test puts its downloads on the server with `offer`, and then starts the game with `launch`.
struct Downloads : testing::Test {
    Downloads() {
        std::filesystem::copy(rt::folderNearProgram("package"), folder.path(),
                              std::filesystem::copy_options::recursive);
    }

    void offer(const std::string& bundle, const std::string& path, const std::string& bytes = "bytes") {
        ASSERT_FALSE(package.write("server/dlc/" + bundle + "/" + path, bytes));
    }
    void launch(const char* config = R"({"enabled": true})", const char* platform = "android") {
        game.reset();
        game.emplace(test::GameOptions{
            .ground = {.packageFolder = folder.path()},
            .launch = {.language = "en-US", .platform = platform},
            .documents = {{"DLCConfig", parseJson(config)},
                          {"GameConfig", parseJson(R"({"maxEmbeddedEpisode": 1, "maxOTAEpisodes": 3})")}}});
    }
    void walk() {
        game->toTitle();
        game->waitUntil([] { return manager().isDLCDownloaded(); }, 10);
    }
    std::string started() {
        std::string ids;
        // The attribution service has a "start", too, but without an id.
        for (const Value& given : game->phone().calls("start"))
            if (given[0].isText()) ids += given[0].toString().substr(8) + " ";
        Phone::script().calls.emplace();
        return ids;
    }
    static DLCManager& manager() { return Singleton::dlcManager(); }

    test::TempFolder folder;
    const rt::Folder package{folder.path(), rt::Folder::Access::ReadWrite};
    std::optional<test::Player> game;
};

TEST_F(Downloads, a_world_that_lies_only_on_the_server_arrives_plays_and_stays) {
    for (const char* file : {"levels/episode_2.zobj", "levels/episode_3.zobj",
                             "spritesheets/window_bg_2-0.png", "spritesheets/window_bg_2-0.xml"})
        package.remove(file);
    const Value first = rt::readAmf3(rt::uncompress(*package.read("levels/episode_1.zobj"), "levels"));
    Value levels;
    for (int id = 21; id <= 40; ++id)
        levels.set(std::to_string(id), Value(first["2"]).set("numericId", id).set("id", std::to_string(id)));
    offer("worlds1", "levels/episode_2.zobj", rt::compress(rt::writeAmf3(levels)));
    offer("worlds2", "spritesheets/window_bg_2.png", rt::Bitmap(64, 64, {0, 90, 0, 255}).toPng());
    launch();
    game->toHub(20);
    ASSERT_TRUE(game->waitUntil([] { return manager().isDLCDownloaded(); }));
    EXPECT_EQ(manager().globalMessage(), "All DLC downloaded!");
    game->toHub(21);
    EXPECT_EQ(Singleton::gameConfig().maxEpisodes(), 2);

    game->enterFromTheHub();
    EXPECT_TRUE(Singleton::assetManager().hasTexture("window_bg_2"));
    game->winAndGoHome();
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 22);
    EXPECT_THAT(game->complaints(), IsEmpty());

    game->wait(3);
    game->server().down();
    game->restart();
    game->pressPlay();
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 22);
    game->enterFromTheHub();
    game->swipeOnce();
}

TEST_F(Downloads, are_listed_for_developers_by_atlas) {
    for (const char* file : {"window_bg_2-0.png", "window_bg_2-1.png", "heist_moon-0.png"})
        offer("worlds1", std::string("spritesheets/") + file);
    launch();
    walk();
    game->toHub();
    rt::make<DLCViewPopup>()->addPopUp();
    const auto listed = [this](const char* button) {
        game->press(button);
        game->wait(0.1);
        return std::pair(game->showsText("window_bg_2: 2"), game->showsText("heist_moon: 1"));
    };
    EXPECT_EQ(listed("Show All"), std::pair(true, true));
    EXPECT_EQ(listed("Ignore Map"), std::pair(false, true));
    game->the<rt::TextInput>("search").setText("bg_2");
    EXPECT_EQ(listed("Search: "), std::pair(true, false));
}

TEST_F(Downloads, the_walk_takes_each_series_to_its_end_fetches_nothing_twice_and_resumes) {
    for (const char* bundle : {"a1", "a2", "a3", "b1"})
        offer(bundle, "videos/" + std::string(bundle) + "-0.mp4");
    launch(R"({"enabled": true, "bundlesToDownload": {"android": ["a", "b"]}})");
    game->phone().tellTwice();
    walk();
    EXPECT_EQ(started(), "a1 a2 a3 b1 ");

    const auto resumeFrom = [&](const char* version) {
        Singleton::service<LocalPersist>().edit([&](LocalData& data) {
            data.dlcData.set("version", version).set({"bundlesAlreadyDownloaded", "a", "bundleId"}, 2);
        });
        game->wait(5);
        game->restart();
        walk();
        return started();
    };
    EXPECT_EQ(resumeFrom(Singleton::gameConfig().VERSION.c_str()), "a2 a3 a1 a2 a3 b1 ");
    EXPECT_EQ(manager().getFiles().at("a2"), 1);
    EXPECT_EQ(resumeFrom("0.1"), "a1 a2 a3 b1 ");
    EXPECT_EQ(game->server().requests("dlc/android/a2/videos/a2-0.mp4").size(), 1u);
}

TEST_F(Downloads, a_bad_file_is_refused_and_named_and_the_shipped_one_stays_in_use) {
    const std::string page = rt::Bitmap(8, 8).toPng(), address = "dlc/android/worlds1/" + REGIONS;
    offer("worlds1", PAGE, page);
    offer("worlds1", REGIONS, "<TextureAtlas/>");
    offer("worlds1", "videos/good.mp4");
    for (const test::Trouble& trouble :
         {test::Trouble(test::Garbled{"<Textu"}), test::Trouble(test::Garbled{"<TextureAtlaz/>"}),
          test::Trouble(test::Status{500})}) {
        launch();
        game->server().trouble(address, trouble);
        walk();
        EXPECT_EQ(manager().globalMessage(), "Bundle: worlds1\nError in file " + REGIONS);
        EXPECT_TRUE(game->complainedOf(REGIONS));
        EXPECT_FALSE(manager().isDLCDownloaded());
        EXPECT_EQ(findContent(REGIONS), REGIONS);
        EXPECT_EQ(findContent(PAGE), PAGE) << "a page does not come without its regions";
        EXPECT_TRUE(manager().isFileDownloaded("videos/good.mp4"));
    }

    game->restart();
    walk();
    EXPECT_EQ(readSource(findContent(PAGE).value()), page);
    EXPECT_EQ(DLC::resolvePath(PAGE), PAGE);
    EXPECT_THAT(listContent("spritesheets/"), testing::Not(testing::Contains(PAGE)));
    Singleton::gameConfig().VERSION = "99";
    EXPECT_EQ(findContent(PAGE), PAGE) << "a newer game prefers its own";
}

TEST_F(Downloads, a_path_outside_the_games_folders_is_never_fetched) {
    const std::vector<std::string> paths{"../phone/a.json", "/tmp/b.png", "levels/../../c.png",
                                         "store/d.bin",     "levels/.e",  "levels/f/g.zobj",
                                         "app.json"};
    offer("worlds1", "videos/good.mp4");
    launch();
    game->server().lie(MANIFEST, [&](Value manifest) {
        Value files;
        for (const std::string& path : paths)
            files.add(Value::object({{"name", path}, {"md5", rt::md5("")}}));
        return manifest.set({"dlc", "files"}, files);
    });
    walk();
    for (const std::string& path : paths)
        EXPECT_TRUE(game->complainedOf(path + " of android/worlds1 is refused: it lies outside")) << path;
    EXPECT_FALSE(game->runtime().storage().exists("dlc"));
}

TEST_F(Downloads, a_manifest_is_asked_for_again_and_at_last_its_series_is_passed_over) {
    offer("worlds1", "videos/late.mp4");
    launch(R"({"enabled": true, "bundlesToDownload": {"android": ["gone", "worlds"]}})");
    game->server().trouble(MANIFEST, test::Garbled{"{"});
    walk();
    EXPECT_EQ(manager().globalMessage(), "Bundle: android/gone1\nDLC Manifest Error.");
    game->wait(120);
    EXPECT_EQ(started(), "gone1 gone1 gone1 gone1 worlds1 worlds1 ");
    EXPECT_TRUE(manager().isFileDownloaded("videos/late.mp4"));
    EXPECT_FALSE(manager().isDLCDownloaded());
}

TEST_F(Downloads, where_nothing_is_downloaded_the_status_says_why_and_the_package_counts) {
    struct Case {
        const char *config, *platform, *status;
        bool settled;
    };
    for (const Case& c : {Case{"{}", "android", "DLC disabled.", true},
                          Case{R"({"enabled": true})", "desktop", "No DLC on Desktop.", true},
                          Case{R"({"enabled": true, "bundlesToDownload": {}})", "ios",
                               "DLCConfig wrong, please check!", false}}) {
        launch(c.config, c.platform);
        game->toTitle();
        EXPECT_EQ(manager().globalMessage(), c.status);
        EXPECT_EQ(manager().isDLCDownloaded(), c.settled);
        EXPECT_EQ(started(), "");
        EXPECT_TRUE(manager().isWorldLoaded(1));
        EXPECT_FALSE(manager().isWorldLoaded(77));
    }
}

TEST_F(Downloads, a_downloader_that_is_absent_fails_or_is_silent_leaves_the_game_playable) {
    launch();
    for (const std::string_view fault : {"fails", "is silent", "is absent"}) {
        SCOPED_TRACE(fault);
        Phone::script().failing.clear();
        if (fault == "is absent") game->phone().uninstall("com.vantor.dlc");
        for (const char* function : {"start", "resolvePath", "getDirectoryListing"})
            fault == "fails" ? game->phone().fail(function) : game->phone().ignore(function);
        game->restart();
        game->toLevel(2);
        game->waitForTheBoard();
        EXPECT_THAT(Singleton::assetManager().damagedFiles(), IsEmpty());
    }
}

TEST_F(Downloads, a_thing_is_there_when_all_its_files_are) {
    for (const char* file : {"heist_sewer-0.png",
                             "heist_sewer-0.xml",
                             "skelrigs_heist_sewer-0.webp",
                             "skelrigs_heist_sewer-0.xml",
                             "heist_own-0.png",
                             "heist_own-0.xml",
                             "heist_half-0.png",
                             "heist_half-0.xml",
                             "skelrigs_heist_half-0.png",
                             "two-0.png",
                             "two-0.xml",
                             "two-1.png",
                             "two-1.xml",
                             "lone-0.png",
                             "st_moon.png",
                             "window_bg_70.png",
                             "window_bg_71.png",
                             "narrativeCTA_s75-0.png",
                             "narrativeCTA_s75-0.xml",
                             "narrativeSeasonal_snow-0.png",
                             "narrativeCoverSeason_seasonal-0.png",
                             "mixed-0.xml"})
        offer("worlds1", "spritesheets/" + std::string(file));
    for (const char* file :
         {"levels/episode_70.zobj", "levels/episode_71.zobj", "maps/hm_71.zobj", "levels/episode_72.zobj"})
        offer("worlds1", file);
    ASSERT_FALSE(package.write("spritesheets/mixed-0.png", "shipped"));
    launch();
    for (const char* file :
         {"spritesheets/two-1.xml", "spritesheets/skelrigs_heist_half-0.png", "maps/hm_71.zobj"})
        game->server().trouble("dlc/android/worlds1/" + std::string(file), test::Status{500});
    walk();

    const auto season = [](int id, const char* head) {
        return parseJson(
                   R"({"episodes": [{"scenes": [{"parts": [{"background": "st_moon", "leftCharacterBody": "", "rightCharacterHead": ")" +
                   std::string(head) + R"("}]}]}]})")
            .set("id", id);
    };
    const DLCManager& has = manager();
    EXPECT_THAT((std::array{has.isAtlasDownloaded("mixed"), has.isAtlasDownloaded("two"),
                            has.isAtlasDownloaded("lone")}),
                ElementsAre(true, false, false));
    EXPECT_THAT((std::array{has.isWorldLoaded(70), has.isWorldLoaded(71), has.isWorldLoaded(72)}),
                ElementsAre(true, false, false));
    EXPECT_THAT((std::array{has.isHeistSkinDownloaded("sewer"), has.isHeistSkinDownloaded("own"),
                            has.isHeistSkinDownloaded("half")}),
                ElementsAre(true, true, false));
    EXPECT_THAT((std::array{has.isNarrativeDownloaded(season(75, "")),
                            has.isNarrativeDownloaded(season(75, "nobody")),
                            has.isNarrativeDownloaded(season(76, ""))}),
                ElementsAre(true, false, false));
    EXPECT_THAT((std::array{has.isSeasonalNarrativeDownloaded(season(1, ""), "snow"),
                            has.isSeasonalNarrativeDownloaded(season(1, ""), "rain")}),
                ElementsAre(true, false));
}

TEST_F(Downloads, the_backends_client_reaches_the_downloader_and_urgent_files_come_first) {
    for (const char* file : {"videos/a.mp4", "videos/b.mp4"}) offer("default", file);
    launch("{}");
    game->toTitle();
    gs::DLC& client = Singleton::gs().dlc();
    const auto probe = rt::make<test::Probe>();
    std::string heard;
    probe->on(client, gs::DLCEvent::FILE_READY,
              [&](const gs::DLCEvent& file) { heard += file.relativePath + " "; });
    probe->on(client, gs::DLCEvent::INIT_ERROR,
              [&](const gs::DLCEvent& error) { heard += std::to_string(error.errorCode) + " "; });
    Phone::script().calls.emplace();
    client.start();
    game->waitUntil([&] { return !game->phone().calls("start").empty(); });
    client.setFileDownloadPriority("videos/b.mp4", DLCPriority::PRIORITY_HIGH);
    DLC::start();
    game->wait(1);
    EXPECT_EQ(heard, "-2 videos/b.mp4 videos/a.mp4 ");
    EXPECT_EQ(readSource(client.resolvePath("videos/a.mp4")), "bytes");
}

TEST_F(Downloads, a_single_file_replaces_the_old_one_whole_or_not_at_all) {
    const std::string bytes("\xff\0\xfe", 3);
    offer("loose", "file", bytes);
    test::Ground ground({.packageFolder = folder.path()});
    ASSERT_FALSE(ground.runtime().storage().write("kept", "a longer old file"));
    const auto outcomeOf = [&](const std::string& file, const char* toFile) {
        std::string outcome;
        const auto failed = [&] { outcome += "error "; };
        FileDownloader::instance().download("https://hollowmere.example/dlc/ios/loose/" + file, toFile,
                                            nullptr, failed);
        ground.wait(0.1);
        FileDownloader::instance().load(
            toFile, [&](const std::string& content) { outcome += content; }, failed);
        ground.wait(0.1);
        return outcome;
    };
    EXPECT_EQ(outcomeOf("missing", "kept"), "error a longer old file");
    EXPECT_EQ(outcomeOf("file", "kept"), bytes);
    EXPECT_EQ(outcomeOf("file", "../outside"), "error error ");
}

// ---- pictures ----

std::string flag() {
    return rt::Folder("tests/services/assets/pictures", rt::Folder::Access::ReadOnly)
        .read("flag.webp")
        .value();
}

TEST(WebPPictures, are_magenta_squares_without_the_decoder) {
    for (const bool refusesTheGame : {false, true}) {
        test::Ground ground;
        Singleton::gameConfig().descriptor.set("platform", "desktop");
        refusesTheGame ? ground.phone().fail("setCorvaleThis") : ground.phone().uninstall("com.vantor.webp");
        EXPECT_EQ(textureOfPicture(flag(), 1, "flag").size(), (rt::Size{128, 128}));
        EXPECT_EQ(DecodeWebP(flag()).at(127, 127), (rt::Pixel{255, 0, 255, 255}));
    }
}

TEST(WebPPictures, come_back_after_each_loss_of_the_graphics_context_or_are_named) {
    test::Ground ground;
    Singleton::gameConfig().descriptor.set("platform", "web");
    const auto probe = rt::make<test::Probe>();
    int restores = 0;
    probe->on(Singleton::assetManager(), rt::TEXTURES_RESTORED, [&] { ++restores; });
    const rt::Bitmap empty = ground.picture();
    ground.stage().add<rt::Image>(textureOfPicture(flag(), 1, "flag"));
    const rt::Bitmap before = ground.picture();
    EXPECT_EQ(before.at(2, 1), decodePicture(flag(), "flag").at(2, 1));

    ground.runtime().restoreGraphics();
    EXPECT_TRUE(ground.picture().pixels == before.pixels);
    ground.phone().fail("decode");
    ground.runtime().restoreGraphics();
    EXPECT_TRUE(ground.picture().pixels == empty.pixels);
    EXPECT_TRUE(ground.complainedOf("Texture restoration failed: flag"));
    EXPECT_EQ(restores, 2);
}

}  // namespace
