#include "board/session/GameController.h"
#include "data/formats/Amf3.h"
#include "data/formats/AssetBundle.h"
#include "data/formats/Compression.h"
#include "runtime/display/Image.h"
#include "runtime/files/Folder.h"
#include "runtime/text/TextField.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/assets/Pictures.h"
#include "services/config/BootstrapConfig.h"
#include "support/Ground.h"
#include "support/LoopbackServer.h"

using namespace game;
using testing::ElementsAre;

namespace {

std::string png(int width, int height) {
    return rt::Bitmap(width, height, {255, 0, 0, 255}).toPng();
}

std::string atlas(const std::string& page, const std::string& regions) {
    return "<TextureAtlas imagePath='" + page + ".png'>" + regions + "</TextureAtlas>";
}

// A small file that unpacks to a large size: `times` entries with the same text of one megabyte, and one more
// file.
std::string swollenBundle(int times, const std::string& lastType, const std::string& lastBytes) {
    const auto payload = [](const std::string& bytes) {
        const rt::Value alone(bytes);
        return rt::writeAmf3Payloads({&alone, 1}).substr(3);
    };
    rt::Value types = rt::Value::array(), names = rt::Value::array();
    for (int i = 0; i < times; ++i) {
        types.add("txt");
        names.add("");
    }
    const int header = 2 * (times + 1) + 1;
    std::string payloads = {'\x09', char(0x80 | header >> 7), char(header & 0x7f), '\x01'};
    payloads += payload(std::string(1 << 20, 'x'));
    for (int i = 1; i < times; ++i) payloads += "\x0c\x02";
    return rt::compress(rt::writeAmf3(types.add(lastType)) + rt::writeAmf3(names.add("last")) + payloads +
                        payload(lastBytes));
}

// Uses a package of its own. Write all files before the loader is first requested.
struct Loading : testing::Test {
    void write(const std::string& path, const std::string& bytes) {
        ASSERT_FALSE(rt::Folder(package.path(), rt::Folder::Access::ReadWrite).write(path, bytes));
    }
    void writeScene(const std::string& scene, const std::string& texture) {
        write("spritesheets/" + scene + "-0.png", png(8, 8));
        write("spritesheets/" + scene + "-0.xml",
              atlas(scene + "-0", "<Region name='" + texture + "' width='4' height='4'/>"));
    }
    void load(LoadDelay delay = LoadDelay::None) {
        bool loaded = false;
        loader().loadScenes(
            "test", [&] { loaded = true; }, delay);
        ASSERT_TRUE(ground.waitUntil([&] { return loaded; }));
    }
    void loadScene(const std::string& scene) {
        loader().enqueueOnDemandScene({scene});
        load();
    }
    static AssetManager& assets() { return Singleton::assetManager(); }
    static BaseAssetLoader& loader() { return Singleton::assetLoader(); }

    test::TempFolder package;
    test::Ground ground{{.packageFolder = package.path()}};
};

// ---- the assets in files ----

TEST_F(Loading, an_atlas_gives_pictures_of_their_full_size_with_their_slices) {
    write("spritesheets/perm-0.png", png(64, 64));
    write("spritesheets/perm-0.xml", atlas("perm-0", R"(
        <Region name="fruit" x="2" y="2" width="20" height="10" trimLeft="4" trimTop="6" fullWidth="32"
                fullHeight="24" scale="2"/>
        <Region name="Frame2" x="30" y="2" width="30" height="30" slice="1 2 3 4"/>
        <Region name="frame10" x="60" y="2" width="30" height="30"/>)"));
    loadScene("perm");

    const rt::Texture fruit = assets().getTexture("fruit");
    EXPECT_EQ(fruit.size(), (rt::Size{16, 12}));
    EXPECT_EQ(fruit.content(), (rt::Rect{2, 3, 10, 5}));
    EXPECT_EQ(assets().getTexture("Frame2").slices(), (rt::Margins{1, 2, 3, 4}));
    EXPECT_THAT(assets().getTextureNames(), ElementsAre("Frame2", "fruit"));
    EXPECT_TRUE(ground.complainedOf("Atlas 'perm-0', region 'frame10': it lies outside the page"));
}

TEST_F(Loading, a_missing_texture_is_a_clear_placeholder_and_is_named_once) {
    const rt::Texture placeholder = assets().getTexture("ghost");
    EXPECT_EQ(placeholder.size(), (rt::Size{100, 100}));
    EXPECT_FALSE(assets().isMarkedPlaceholder(placeholder));
    EXPECT_EQ(assets().getTextures("ghost").size(), 1u);
    EXPECT_FALSE(assets().getTexture("ghost", IfMissing::Nothing));
    EXPECT_TRUE(assets().getTextures("ghost", IfMissing::Nothing).empty());
    EXPECT_THAT(ground.complaints(), ElementsAre(testing::HasSubstr("'ghost'")));

    Singleton::bootstrapConfig().store("FeaturesConfig",
                                       rt::Value::object({{"subtle_missing_texture", true}}));
    EXPECT_TRUE(assets().isMarkedPlaceholder(assets().getTexture("ghost")));
}

TEST_F(Loading, bytes_are_told_apart_by_how_they_begin) {
    write("JSONData/all-json.txt", "\xef\xbb\xbf\n\t{\"size\": 3}");
    write("JSONData/all-xml.zxml", rt::compress(" <Layout/>"));
    write("JSONData/all-bytes.zobj", rt::compress("plain"));
    loadScene("all");

    EXPECT_EQ(assets().getObject("all-json")["size"], 3);
    EXPECT_TRUE(assets().getXml("all-xml"));
    EXPECT_EQ(*assets().getByteArray("all-bytes"), "plain");
}

TEST_F(Loading, a_bundle_brings_all_its_members_and_takes_them_away_again) {
    write("zlib/map.zlib",
          rt::writeAssetBundle({
              {"xml", "page", atlas("page-0-s2", "<Region name='boat' width='8' height='8'/>")},
              {"png", "page-0-s2", png(8, 8)},
              {"JSON", "settings", rt::Value::object({{"size", 3}})},
              {"PNG", "shouted", png(8, 8)},
              {"txt", "", "nameless"},
              {"zlib", "inner", rt::writeAssetBundle({{"txt", "note", "hello"}})},
          }));
    loadScene("map");
    EXPECT_EQ(assets().getTexture("boat").width(), 4);
    EXPECT_THAT(assets().getObjectNames(), ElementsAre("settings"));
    EXPECT_THAT(assets().getByteArrayNames(), ElementsAre("note", "shouted"));

    loader().unloadScenes({"map"});
    assets().removeZlibAssets("inner");
    EXPECT_TRUE(assets().getTextureNames().empty());
    EXPECT_TRUE(assets().getObjectNames().empty());
    EXPECT_TRUE(assets().getByteArrayNames().empty());
}

TEST_F(Loading, every_kind_of_picture_is_decoded) {
    const rt::Folder pictures("tests/services/assets/pictures", rt::Folder::Access::ReadOnly);
    ASSERT_EQ(pictures.list().size(), 5u);
    for (const std::string& name : pictures.list()) {
        const std::string bytes = *pictures.read(name);
        const rt::Bitmap picture = decodePicture(bytes, name);  // red above blue
        ASSERT_EQ(picture.width, 24) << name;
        EXPECT_GT(picture.at(12, 2).r, 230) << name;
        EXPECT_GT(picture.at(12, 29).b, 230) << name;
        EXPECT_EQ(picture.at(0, 0).a, name == "flag.gif" ? 0 : 255) << name;  // its corner is transparent
        EXPECT_THROW(decodePicture(bytes.substr(0, bytes.size() * 2 / 3), name), rt::LoadError) << name;
    }
}

TEST_F(Loading, compressed_textures_serve_as_pictures) {
    const std::string flag =
        *rt::Folder("tests/services/assets/pictures", rt::Folder::Access::ReadOnly).read("flag.atf");
    write("spritesheets/harbour-0.atf", flag);
    write("spritesheets/harbour-0.xml",
          atlas("harbour-0", "<Region name='pennant' width='24' height='16'/>"));
    write("zlib/harbour.zlib", rt::writeAssetBundle({{"atf", "ensign-0-s2", flag}}));
    loadScene("harbour");

    EXPECT_EQ(assets().getTexture("ensign-0-s2").size(), (rt::Size{12, 16}));
    ground.stage().add<rt::Image>(assets().getTexture("pennant"));
    const rt::Bitmap before = ground.picture();
    EXPECT_GT(before.at(12, 2).r, 230);
    ground.runtime().restoreGraphics();
    EXPECT_TRUE(ground.picture().pixels == before.pixels);
}

TEST_F(Loading, damaged_files_are_named_and_the_load_ends_all_the_same) {
    std::string nested;
    for (int depth = 0; depth < 5; ++depth) nested = rt::writeAssetBundle({{"zlib", "inner", nested}});
    const std::string twoMegabytes = rt::compress(std::string(2 << 20, 'x'));
    const std::string half = swollenBundle(130, "txt", "");
    const std::array<std::string, 3> cases[] = {
        {"zlib/bad-1.zlib", "no stream", "IO error: zlib/bad-1.zlib"},
        {"zlib/bad-2.zlib", rt::writeAssetBundle({{"mp3", "pop", "hiss"}}), "zlib/bad-2.zlib, member pop"},
        {"zlib/bad-7.zlib", swollenBundle(256, "txt", ""), "zlib/bad-7.zlib, byte"},
        {"zlib/bad-8.zlib", swollenBundle(255, "zz", twoMegabytes), "member last: the compressed data is"},
        {"zlib/bad-9.zlib", rt::writeAssetBundle({{"zlib", "half", half}, {"zlib", "rest", half}}),
         "member rest: unpacks to more than any real file"},
        {"zlib/bad-10.zlib", nested, "bundles lie too deep in each other"},
        {"spritesheets/bad-3.png", png(2049, 1), "bad-3.png: no texture can be 2049 x 1 pixels"},
        {"spritesheets/bad-3.xml", atlas("bad-3", ""), "Cannot create atlas: texture 'bad-3' is missing."},
        {"splashscreen/bad-4.xml", "<a>\n<b></a>", "Could not parse XML: splashscreen/bad-4.xml:2"},
        {"splashscreen/bad-6.xml", "", "Could not parse XML: splashscreen/bad-6.xml:1"},
        {"JSONData/bad-5.json", "{\n\n]", "Could not parse JSON: JSONData/bad-5.json:3"},
        {"fonts/bad.ttf", "no font", "fonts/bad.ttf"},
    };
    for (const auto& [path, bytes, message] : cases) write(path, bytes);
    writeScene("bad", "survivor");
    loader().enqueueFonts();
    assets().enqueue("../outside.png");
    loadScene("bad");

    for (const auto& [path, bytes, message] : cases) EXPECT_TRUE(ground.complainedOf(message)) << message;
    EXPECT_TRUE(ground.complainedOf("../outside.png: cannot be read"));
    EXPECT_TRUE(assets().hasTexture("survivor"));
}

TEST_F(Loading, a_torn_page_is_named_once_and_not_by_every_picture_that_it_held) {
    writeScene("perm", "fruit");
    std::string page = png(8, 8);
    page[45] ^= 1;
    write("spritesheets/perm-0.png", page);
    for (int visit = 0; visit < 2; ++visit) {
        loadScene("perm");
        assets().getTexture("fruit");
        loader().unloadScenes({"perm"});
    }
    EXPECT_THAT(ground.complaints(), ElementsAre(testing::HasSubstr("perm-0.png: the chunk at byte 33"),
                                                 testing::HasSubstr("Cannot create atlas")));
    EXPECT_EQ(assets().damagedFiles().at(0), "spritesheets/perm-0.png");
}

TEST_F(Loading, a_font_with_one_wrong_bit_is_refused) {
    std::string font = *rt::Folder("package/fonts", rt::Folder::Access::ReadOnly).read("Dosis-ExtraBold.otf");
    write("fonts/whole.otf", font);
    font[font.size() / 2] ^= 1;
    write("fonts/worn.otf", font);
    loader().enqueueFonts();
    load();
    EXPECT_THAT(ground.complaints(), ElementsAre(testing::HasSubstr("fonts/worn.otf: the table at byte")));
}

TEST_F(Loading, a_painted_font_is_named_after_its_picture_and_keeps_its_colours) {
    write("spritesheets/sign-0.xml", R"(<font><info size="10"/><common base="8"/>
        <pages><page file="neon.png"/></pages>
        <chars><char id="72" x="0" y="0" width="6" height="8" xoffset="0" yoffset="0" xadvance="10"/></chars>
        <kernings><kerning first="72" second="72" amount="-1"/></kernings></font>)");
    write("spritesheets/sign-1.png", png(16, 16));
    write("spritesheets/sign-1.xml",
          atlas("sign-1", "<Region name='neon' x='2' y='2' width='12' height='12'/>"));
    write("spritesheets/sign-2.xml", "<font/>");
    loadScene("sign");
    EXPECT_TRUE(ground.complainedOf("Cannot create bitmap font: texture 'null' is missing."));

    ground.stage().add<rt::TextField>(300, 200, "HH",
                                      rt::TextFormat{.font = "neon", .size = 100, .color = 0xffffff});
    const rt::Bitmap picture = ground.picture();
    std::vector<int> edges;
    const auto isRed = [&](int x) { return picture.at(x, 100).r > 200 && picture.at(x, 100).b < 60; };
    for (int x = 1; x < 300; ++x)
        if (isRed(x) != isRed(x - 1)) edges.push_back(x);
    ASSERT_EQ(edges.size(), 4u);
    EXPECT_NEAR(edges[1] - edges[0], 60, 1);
    EXPECT_NEAR(edges[2] - edges[0], 90, 1);
}

// ---- the queue ----

TEST_F(Loading, progress_rises_to_nine_tenths_and_then_says_one_once) {
    for (int i = 0; i < 12; ++i) write("many/" + std::to_string(i) + ".txt", "text");
    write("many/.hidden.txt", "text");
    assets().enqueue("many");
    EXPECT_EQ(assets().enqueueWithName({"many/3.txt"}), "");
    std::vector<double> ratios;
    assets().loadQueue([&](double ratio) { ratios.push_back(ratio); });
    ground.wait(0.2);

    ASSERT_EQ(ratios.size(), 13u);
    EXPECT_TRUE(std::ranges::is_sorted(ratios));
    EXPECT_DOUBLE_EQ(ratios[11], 0.9);
    EXPECT_EQ(ratios[12], 1);
}

TEST_F(Loading, a_picture_comes_from_the_web_and_a_silent_server_holds_nobody_else_up) {
    const test::LoopbackServer server([](const std::string& request) -> std::string {
        if (request.starts_with("GET /silent")) return "";
        return test::LoopbackServer::response(200, png(6, 6), "Content-Type: image/png\r\n");
    });
    assets().enqueue(server.address() + "/avatar");
    bool arrived = false;
    assets().loadQueue([&](double ratio) { arrived = ratio == 1; });
    for (int turn = 0; turn < 10'000 && !arrived; ++turn) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        ground.runtime().step(0.001);
    }
    EXPECT_EQ(assets().getTexture("avatar").width(), 6);

    assets().enqueue(server.address() + "/silent.png");
    assets().loadQueue([](double) {});
    writeScene("game", "tile");
    loadScene("game");
    EXPECT_TRUE(assets().hasTexture("tile"));
    EXPECT_TRUE(assets().isLoading());
}

TEST_F(Loading, a_purged_run_neither_stores_nor_reports) {
    write("a.txt", "text");
    assets().enqueue("a.txt");
    assets().loadQueue([](double) { FAIL(); });
    assets().purgeQueue();
    ground.wait(1);
    EXPECT_FALSE(assets().isLoading());
    EXPECT_FALSE(assets().getByteArray("a"));
}

TEST_F(Loading, who_asks_for_a_scene_that_is_on_its_way_is_answered_when_it_is_there) {
    writeScene("game", "tile");
    std::vector<bool> wasThere;
    for (int caller = 0; caller < 2; ++caller) {
        loader().enqueueOnDemandScene({"game"});
        loader().loadScenes(
            "same", [&] { wasThere.push_back(assets().hasTexture("tile")); }, LoadDelay::None);
    }
    ground.wait(0.2);
    EXPECT_THAT(wasThere, ElementsAre(true, true));
}

TEST_F(Loading, a_load_lasts_three_seconds_unless_it_is_told_otherwise) {
    int answers = 0;
    loader().loadScenes(
        "quick", [&] { ++answers; }, LoadDelay::None);
    EXPECT_EQ(answers, 1);
    loader().loadScenes("slow", [&] { ++answers; });
    ground.wait(2.9);
    EXPECT_EQ(answers, 1);
    ground.wait(0.2);
    EXPECT_EQ(answers, 2);
}

TEST_F(Loading, a_mystery_box_load_does_not_end_the_loading_screen) {
    const auto probe = rt::make<test::Probe>();
    int completions = 0;
    probe->on(loader(), BaseAssetLoader::COMPLETE, [&] { ++completions; });
    loader().loadScenes("mysteryBoxLoaderController_FinishLoading_C-7", nullptr, LoadDelay::None);
    EXPECT_EQ(completions, 0);
    load();
    EXPECT_EQ(completions, 1);
}

// ---- scenes ----

TEST_F(Loading, the_sweep_frees_the_last_screen_and_nothing_else) {
    for (const char* scene : {"perm", "uiMap", "game", "spared", "story", "next"}) writeScene(scene, scene);
    loader().enqueuePermanentZlibSpritesheets();
    loader().enqueueVignetteScenes({"story"});
    loader().enqueueTemporaryScenes({"uiMap", "game", "spared"});
    load();

    Singleton::gameController().loadingGame = true;
    EXPECT_TRUE(loader().enqueueTemporaryScenes({"next"}, Sweep::Others, {"spared"}));
    load();
    EXPECT_THAT(assets().getTextureNames(), ElementsAre("game", "next", "perm", "spared", "story"));

    Singleton::gameController().loadingGame = false;
    EXPECT_FALSE(loader().enqueueTemporaryScenes({"next", "perm"}));
    loader().unloadScenes({"perm", "story"});
    EXPECT_THAT(assets().getTextureNames(), ElementsAre("next", "perm", "story"));

    loader().unloadAllScenes();
    EXPECT_TRUE(assets().getTextureNames().empty());
}

TEST_F(Loading, what_two_scenes_share_stays_until_both_are_gone) {
    for (const std::string scene : {"one", "two"})
        write("zlib/" + scene + ".zlib", rt::writeAssetBundle({{"png", "shared", png(4, 4)}}));
    loadScene("one");
    loadScene("two");
    loader().unloadScenes({"one"});
    EXPECT_TRUE(assets().hasTexture("shared"));
    loader().unloadScenes({"two"});
    EXPECT_FALSE(assets().hasTexture("shared"));
}

TEST_F(Loading, a_scene_that_is_freed_on_its_way_leaves_nothing_and_can_come_again) {
    writeScene("game", "tile");
    loader().enqueueOnDemandScene({"game"});
    bool answered = false;
    loader().loadScenes(
        "first", [&] { answered = true; }, LoadDelay::None);
    loader().unloadScenes({"game"});
    ground.wait(0.2);
    EXPECT_TRUE(answered);
    EXPECT_FALSE(assets().hasTexture("tile"));

    loadScene("game");
    EXPECT_TRUE(assets().hasTexture("tile"));
}

TEST_F(Loading, a_download_fills_an_empty_scene_and_takes_a_shipped_files_place) {
    write("spritesheets/sky.png", png(4, 4));
    write("downloads/sky.png", png(6, 6));
    write("downloads/moon-0-s2.png", png(6, 6));
    loadScene("moon");

    loader().addDownloadedFile(package / "downloads/sky.png");
    loader().addDownloadedFile(package / "downloads/moon-0-s2.png");
    loadScene("sky");
    loadScene("moon");
    EXPECT_EQ(assets().getTexture("sky").width(), 6);
    EXPECT_EQ(assets().getTexture("moon-0-s2").width(), 3);
}

}  // namespace
