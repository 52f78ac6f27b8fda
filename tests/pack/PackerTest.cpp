#include "Packer.h"

#include "Print.h"
#include "art/CompressedPicture.h"
#include "data/formats/Amf3.h"
#include "data/formats/AssetBundle.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "runtime/display/Image.h"
#include "runtime/paint/TexturePage.h"
#include "services/Singleton.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/assets/Pictures.h"
#include "support/Ground.h"

#include <thread>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::string drawing(const std::string& attributes, const std::string& shapes) {
    return "<svg xmlns='http://www.w3.org/2000/svg' " + attributes + ">\n" + shapes + "\n</svg>";
}

std::string square(const std::string& color, int size = 40) {
    const std::string side = std::to_string(size);
    return drawing("viewBox='0 0 " + side + " " + side + "'",
                   "<rect width='100%' height='100%' fill='" + color + "'/>");
}

struct Packing : testing::Test {
    void write(const std::string& path, const std::string& text) {
        pack::replaceFile(options.content / path, text);
    }
    int pack() {
        const pack::PackResult result = pack::packContent(options);
        EXPECT_THAT(result.mistakes, ElementsAre());
        return result.productsMade;
    }
    bool packed(const std::string& path) const { return exists(options.package / path); }
    std::string bytesOf(const std::string& path) const {
        return pack::readFile(options.package / path).value();
    }
    rt::Value documentIn(const std::string& path) const {
        return rt::readAmf3(rt::uncompress(bytesOf(path)));
    }

    test::TempFolder folder;
    pack::PackOptions options{folder / "content", folder / "package", folder / "cache"};
};

// The drawing has a sky, a clear hole with a soft edge, and a stripe that no gradient could draw.
TEST_F(Packing, a_compressed_picture_looks_like_the_drawing) {
    rt::Bitmap drawing(30, 21);
    for (int y = 0; y < drawing.height; ++y)
        for (int x = 0; x < drawing.width; ++x) {
            const int alpha = std::clamp((std::abs(x - 22) + std::abs(y - 10)) * 60 - 120, 0, 255);
            drawing.at(x, y) = x / 2 == 3 ? rt::Pixel{200, 20, 30, 255}
                                          : rt::Pixel{std::uint8_t(90 + 4 * y), std::uint8_t(160 + 3 * x),
                                                      240, std::uint8_t(alpha)};
        }
    drawing.premultiply();
    pack::replaceFile(folder / "sky.png", drawing.toPng());
    pack::compressPicture(folder / "sky.png");

    const rt::Bitmap shown = game::decodePicture(*pack::readFile(folder / "sky.atf"), "sky.atf");
    ASSERT_EQ(shown.width, 30);
    ASSERT_EQ(shown.height, 21);
    double error = 0;
    for (std::size_t n = 0; n < shown.pixels.size(); ++n) {
        const rt::Pixel a = shown.pixels[n], b = drawing.pixels[n];
        for (const int difference : {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a})
            error += difference * difference;
    }
    EXPECT_LT(std::sqrt(error / double(4 * shown.pixels.size())), 6);
}

TEST_F(Packing, documents_texts_presets_and_levels_get_their_packed_form) {
    write("layouts/popups/retry.json", R"({"layout": {}})");
    write("particles/juice.json", R"({"splash": {"life": 2}})");
    write("texts/en-US.json", R"({"play": "Play"})");
    write("texts/level/en-US.json", R"({"quit": "Quit"})");
    write("texts/de-DE.json", R"({"play": "Spielen"})");
    write("levels/020.json", R"({"20": {}})");
    write("levels/021.json", R"({"21": {"width": 9}})");
    write("levels/river_levels.json", R"({"901": {}, "902": {}})");
    pack();

    const std::pair<const char*, const char*> cases[] = {
        {"JSONData/Layouts.data", R"({"layout": {}, "fileName": "retry"})"},
        {"JSONData/ParticleSystem.data",
         R"({"names": ["splash"], "settings": {"splash": {"life": 2}}, "fileName": "juice"})"},
        {"JSONData/TextConfig_de-DE.data",
         R"({"play": {"en-US": "Play", "de-DE": "Spielen"}, "quit": {"en-US": "Quit"}})"},
        {"levels/episode_1.zobj", R"({"20": {"numericId": 20}})"},
        {"levels/episode_2.zobj", R"({"21": {"numericId": 21, "width": 9}})"},
        {"levels/river_levels.zobj", R"({"901": {"numericId": 901}, "902": {"numericId": 902}})"},
    };
    for (const auto& [path, json] : cases) {
        EXPECT_EQ(documentIn(path), rt::parseJson(json));
        EXPECT_EQ(rt::parseJson(pack::packedFileAsText(options.package / path)), rt::parseJson(json));
    }
}

TEST_F(Packing, a_drawing_looks_the_same_in_the_game_at_any_scale) {
    write("art/perm/red.svg", square("red"));
    write("art/perm/pieces/art.json", R"({"pixelsPerUnit": 0.5, "aliases": {"again": "corner"}})");
    write(
        "art/perm/pieces/corner.svg",
        drawing("viewBox='0 -100 200 200'", "<image href='red.svg' x='100' y='0' width='60' height='60'/>"));
    write("art/perm/pieces/panel.svg", drawing("viewBox='0 0 80 80' data-slice='8 16 24 32'", ""));
    for (const double scale : {1.0, 2.0}) {
        options.scale = scale;
        pack();
        test::Ground ground({.packageFolder = options.package});
        game::Singleton::assetLoader().loadSceneAtOnce("perm");
        game::AssetManager& assets = game::Singleton::assetManager();
        const rt::Texture corner = assets.getTexture("again");
        EXPECT_EQ(corner.size(), (rt::Size{100, 100}));
        EXPECT_EQ(corner.scale(), scale);
        EXPECT_LT(corner.content().width, 35);
        EXPECT_EQ(assets.getTexture("panel").slices(), (rt::Margins{4, 8, 12, 16}));

        ground.stage().add<rt::Image>(corner);
        const rt::Bitmap picture = ground.picture();
        constexpr rt::Pixel RED{255, 0, 0, 255};
        for (const int inside : {50, 79}) EXPECT_EQ(picture.at(inside, inside), RED);
        for (const int outside : {49, 80}) EXPECT_EQ(picture.at(outside, outside), picture.at(200, 200));
    }
}

TEST_F(Packing, campaigns_get_their_popups_pictures_and_clips) {
    // A red frame around a green middle. Its corners keep their size.
    write("art/perm/frame.svg", drawing("viewBox='0 0 12 12' data-slice='4 4 4 4'",
                                        "<rect width='12' height='12' fill='#f00'/><rect x='4' y='4' "
                                        "width='4' height='4' fill='#0f0'/>"));
    write("server/files/shop/offer.svg",
          drawing("viewBox='0 0 40 20'",
                  "<image href='frame.svg' width='40' height='20' preserveAspectRatio='none'/>"));
    write("server/files/blink.moviq.svg", drawing("viewBox='0 0 10 10' data-frames='5' data-fps='10'",
                                                  "<rect width='4' height='10' frames-x='0 0; 4 4'/>"));
    write("server/popups.json", R"({"styles": {"big": {"type": "img", "x": 5, "y": 6}},
        "offer": {"width": 9, "assets": [{"style": "big", "url": "shop/offer.png", "x": 7},
                                         {"url": "blink.moviq"}, {"url": "https://a.b/c.png"},
                                         {"localizeKey": "campaign_offer"}]},
        "clip": {"type": "interactive", "url": "blink.moviq",
                 "deactivateBtn": {"style": "big", "url": "shop/offer.png"}}})");
    write("texts/campaigns/en-US.json", R"({"campaign_offer": "Tea?"})");
    write("texts/campaigns/de-DE.json", R"({"campaign_offer": "Tee?"})");
    pack();
    EXPECT_EQ(rt::parseJson(bytesOf("server/popups.json")),
              rt::parseJson(R"({"offer": {"width": 9, "assets": [
                  {"type": "img", "x": 7, "y": 6, "url": "https://hollowmere.example/files/shop/offer.png"},
                  {"url": "https://hollowmere.example/files/blink.moviq"}, {"url": "https://a.b/c.png"},
                  {"text": {"en-US": "Tea?", "de-DE": "Tee?"}}]},
                  "clip": {"type": "interactive", "url": "https://hollowmere.example/files/blink.moviq",
                  "deactivateBtn": {"type": "img", "x": 5, "y": 6,
                                    "url": "https://hollowmere.example/files/shop/offer.png"}}})"));

    const rt::Bitmap offer = game::decodePicture(bytesOf("server/files/shop/offer.png"), "offer");
    ASSERT_EQ(offer.width, 40);
    for (const auto& [x, y] : {std::pair(5, 5), {34, 14}})
        EXPECT_EQ(offer.at(x, y), (rt::Pixel{0, 255, 0, 255}));
    for (const auto& [x, y] : {std::pair(2, 10), {37, 17}})
        EXPECT_EQ(offer.at(x, y), (rt::Pixel{255, 0, 0, 255}));

    test::Ground ground;
    const game::Clip clip = game::clipOf(game::decodeClip(bytesOf("server/files/blink.moviq"), "blink"));
    EXPECT_EQ(clip.fps, 10);
    ASSERT_EQ(clip.frames.size(), 5);
    EXPECT_EQ(clip.frames[2].page().load().at(1, 5).a, 0);
    EXPECT_EQ(clip.frames[2].page().load().at(4, 5).a, 255);
}

TEST_F(Packing, what_does_not_fit_on_one_page_goes_on_to_the_next) {
    write("art/game/sky.svg", square("blue", 1100));
    write("art/game/sea.svg", square("navy", 1100));
    pack();
    EXPECT_TRUE(packed("spritesheets/game-1.png"));

    remove(options.content / "art/game/sea.svg");
    pack();
    EXPECT_FALSE(packed("spritesheets/game-1.png"));
}

TEST_F(Packing, only_what_changed_went_missing_or_was_damaged_is_packed_again) {
    write("art/perm/a.svg", square("red"));
    write("art/game/b.svg", square("blue"));
    options.scale = 1.5;
    pack();
    options.scale.reset();
    EXPECT_EQ(pack(), 0);

    write("art/game/b.svg", square("green"));
    EXPECT_EQ(pack(), 1);

    const std::string page = bytesOf("spritesheets/perm-0.png");
    remove(options.package / "spritesheets/perm-0.png");
    for (const auto& entry : pack::fs::directory_iterator(options.cache)) resize_file(entry, 40);
    EXPECT_EQ(pack(), 1);
    EXPECT_EQ(bytesOf("spritesheets/perm-0.png"), page);

    pack::replaceFile(options.package / "spritesheets/perm-0.png", std::string(page.size(), 'x'));
    EXPECT_EQ(pack(), 1);
}

TEST_F(Packing, two_runs_at_once_do_the_work_once) {
    write("art/perm/a.svg", square("red", 500));
    int madeByTheOther = 0;
    std::thread other([&] { madeByTheOther = pack(); });
    const int made = pack();
    other.join();
    EXPECT_NE(made == 0, madeByTheOther == 0);
}

TEST_F(Packing, a_folder_that_is_no_package_is_left_alone) {
    write("app.json", "{}");
    pack::replaceFile(options.package / "diary.txt", "precious");
    EXPECT_THROW(pack::packContent(options), rt::LoadError);
    EXPECT_TRUE(packed("diary.txt"));
}

TEST_F(Packing, a_note_comes_out_at_its_pitch_and_loudness) {
    write("sounds/organ.sound", "instrument organ\n  tone");
    write("music/perm/tuning.sound",
          "sound a\n  tempo 120\n  room 0\n  loudness -20\n  loop\n  chords Dm\n  organ low=C4: 5");
    pack();
    const auto members = rt::readAssetBundle(bytesOf("zlib/sounds-perm-tuning.zlib"), "bundle");
    const rt::Sound sound = rt::Sound::fromMp3(members.at(0).stored, "a");
    EXPECT_EQ(sound.seconds(), 2);

    std::vector<rt::StereoSample> second(rt::SAMPLE_RATE);
    rt::SoundReader reader(sound);
    reader.seek(0.5);
    reader.read(second);
    int waves = 0;
    double energy = 0;
    for (std::size_t i = 1; i < second.size(); ++i) {
        waves += second[i - 1].left < 0 && second[i].left >= 0;
        energy += second[i].left * second[i].left;
    }
    EXPECT_NEAR(waves, 440, 1);
    EXPECT_NEAR(10 * std::log10(energy / rt::SAMPLE_RATE), -20, 1);
}

TEST_F(Packing, a_misspelt_step_of_a_tutorial_is_named) {
    write("texts/en-US.json", R"({"hello": "Hello"})");
    write("config/TutorialConfig.json", R"({"tutorial": {"A": {"id": "A", "type": "level",
        "start_trigger": {"origin": "notifcation", "name": "go"}, "steps": [{"next_triger": {}, "commands": [
        "showOverlay -type board -objects [\"1_1\"]", "addBalloon -text hello -offsetY 4",
        "showOverlai -type board",
        "showOverlay -type bord",
        "addBalloon -text helo -ofsetY 4",
        "showNarration -position"]}]}}})");
    EXPECT_THAT(pack::packContent(options).mistakes,
                testing::UnorderedElementsAre(
                    HasSubstr(":2: \"notifcation\" is no origin"), HasSubstr(":2: \"next_triger\" is no key"),
                    HasSubstr(":4: \"showOverlai\" is no step command"), HasSubstr(":5: \"bord\" is no type"),
                    HasSubstr(":6: \"helo\" is no key"),
                    HasSubstr(":6: \"ofsetY\" is no option of addBalloon"),
                    HasSubstr(":7: \"showNarration -position\" has an option without a value")));
}

TEST_F(Packing, a_card_must_exist_and_fit_its_board_and_an_award_must_be_given) {
    write("config/tutorial/TutorialConfig.json",
          R"({"tutorial": {"A": {"id": "A", "type": "level", "level": 6,
        "start_trigger": {"origin": "board", "name": "go"}, "steps": [{"commands": [
        "dispatchEvent -type board -name incrementBooster -data {\"booster\":\"mallet\"}"]}]}}})");
    write("config/FTUEConfig.json", R"({"levels": {"1": {"ftue": "simpelMatchFtue"},
        "2": {"ftue": "VineFtue", "args": {"width": 6, "height": 4}},
        "6": {"ftue": "AwardBoostersFtue", "args": {"boosterType": "mallet"}},
        "7": {"ftue": "AwardBoostersFtue", "args": {"boosterType": "tugboat"}}}})");
    EXPECT_THAT(pack::packContent(options).mistakes,
                ElementsAre(HasSubstr(":1: \"simpelMatchFtue\" is no card"),
                            HasSubstr(":2: \"VineFtue\" needs a board of 5 x 5"),
                            HasSubstr(":4: \"tugboat\" is shown in level 7, but no tutorial")));
}

TEST_F(Packing, one_run_names_file_and_line_of_every_mistake) {
    const std::array<std::string, 3> cases[] = {
        {"config/GameConfig.json", "{\n\"a\": 1\n\"b\": 2}", ":3:"},
        {"config/List.json", "[]", ":1: the file must hold one object"},
        {"texts/en-US.json", "{\"play\": \"Go\",\n\"lives\": 5}", ":2: \"lives\" must be a text"},
        {"texts/hub/en-US.json", R"({"play": "Play"})", ":1: the name \"play\" is taken by"},
        {"screens/Title.xml", "<a>\n<b>\n</a>", ":3:"},
        {"levels/bare.json", R"({"width": 9})", ":1: \"width\" is no level under its id"},
        {"levels/006.json", R"({"7": {}})", ":1: \"7\" is not the file's number"},
        {"levels/007.json", "{\"7\": {\n\"numericId\": 8}}", ":2: \"numericId\" is not the level's id"},
        {"levels/001.json", "{\"1\": {\n\"mode\": \"digg\"}}", ":2: \"digg\" is no level mode"},
        {"levels/002.json", R"({"2": {"object_db": [{"type": "crate"},
                                                    {"type": "create"}]}})",
         ":2: \"create\" is no type of piece"},
        {"levels/003.json", R"({"3": {"colors": {"pink": 1}}})", ":1: \"pink\" is no colour"},
        {"levels/004.json", R"({"4": {"width": 2, "object_db": [{}], "objects": {"1_0": 0, "2_0": 0}}})",
         ":1: \"2_0\" is no cell"},
        {"levels/005.json", R"({"5": {"object_db": [{}], "layers": {"8": {"0_0": 1}}}})",
         ":1: \"0_0\" holds entry 1"},
        {"layouts/a.json", R"({"layout": {"children": [{"texture": "twin"},
                                                       {"texture": "twine"}]}})",
         ":2: \"twine\" is no drawing"},
        {"layouts/b.json", R"({"layout": {"style": "okButton", "label": "livs"}})", ":1: \"livs\" is no key"},
        {"layouts/c.json", R"({"layout": {"style": "okbutton"}})", ":1: \"okbutton\" is no entry"},
        {"particles/juice.json", R"({"splash": {"key": ["drop"]}})", ":1: \"drop\" is no drawing"},
        {"config/RewardsConfig.json", R"({"coins": {"type": "curency"}})",
         ":1: \"curency\" is no type of reward"},
        {"config/DioramaConfig.json", R"({"dioramas": [{"id": 3}]})",
         ":1: \"dioramas\" has no stickers for diorama 3"},
        {"config/DioramaChestConfig.json", R"({"first": {"rewards": []}})",
         ":1: \"first\" has no reward with a weight"},
        {"config/HeistEventsConfig.json",
         R"({"tables": {"a": {"5": {"floorRarity": "gold", "rewardId": "jam"}}}, "rewards_pools": {"jam": []}})",
         ":1: \"5\" and goldenVaults of HeistConfig disagree"},
        {"config/Chest.json", R"({"rewards": [{"name": "coins", "amount": 1},
                                              {"name": "coin", "amount": 1}]})",
         ":2: \"coin\" is no entry of RewardsConfig"},
        {"config/LootConfig.json", R"({"definitions": {"wheel": {"loot": {"loot_0": {"reward_type": "wheel"},
                                                                          "loot_1": {"reward_type": "weel"}}}}})",
         ":2: \"weel\" is no prize"},
        {"art/perm/twin.svg", square("red"), ":1: the name \"twin\" is taken by"},
        {"art/perm/boxless.svg", drawing("", ""), ":1: the drawing needs four numbers as its viewBox"},
        {"art/perm/mirror.svg", drawing("viewBox='0 0 9 9'", "<image href='mirror.svg'/>"), ":2:"},
        {"server/popups.json", "{\"gift\": {\"assets\": [\n{\"url\": \"gift.png\"}]}}",
         ":2: gift.png is no file"},
        {"server/files/still.moviq.svg", square("red"), ":1: what moves needs data-frames"},
        {"server/files/empty.moviq.svg",
         drawing("viewBox='0 0 9 9' data-frames='2' data-fps='9'", "<rect frames-x=''/>"),
         ":2: frames-x names no frame"},
        {"art/perm/art.json", "{\n\"aliases\": {\"ghost\": \"nobody\"}}", ":2: \"ghost\" stands for"},
        {"sounds/perm/a.sound", "sound a\n  kazoo: C4", ":2: \"kazoo\" is no instrument"},
        {"sounds/perm/b.sound", "sound b\n  organ:\n  | C4\n  | H4", ":4: \"H4\" is no note"},
        {"sounds/perm/c.sound", "sound c\n  tempo 90\n  organ: C4 D4 E4",
         ":3: \"C4\" begins a bar of 3 words"},
        {"sounds/perm/d.sound", "sound d\n  play: d", ":2: phrases play each other in a circle"},
        {"sounds/perm/e.sound", "sound e\n  organ gian=2: C4", ":2: \"gian\" is no setting"},
    };
    write("config/GameObjectConfig.json", R"({"definitions": {"crate": {"type": "crate", "color": "any"}}})");
    write("layouts/styles.json",
          R"({"okButton": {"style": "button"}, "button": {"children": [{"localizeKey": "$label"}]}})");
    write("art/game/twin.svg", square("blue"));
    write("sounds/organ.sound", "instrument organ\n  tone");
    for (const auto& [path, text, message] : cases) write(path, text);

    for (int run = 0; run < 2; ++run) {
        const auto mistakes = pack::packContent(options).mistakes;
        EXPECT_EQ(mistakes.size(), std::size(cases));
        for (const auto& [path, text, message] : cases)
            EXPECT_THAT(mistakes, Contains(HasSubstr(path + message)));
    }
}

}  // namespace
