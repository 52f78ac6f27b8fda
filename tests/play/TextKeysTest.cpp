// No player should ever read "<key> is missing".
#include "features/level/popups/shared/GoalPieces.h"
#include "features/level/sliders/LevelEndSlider.h"
#include "features/level/sliders/LevelStartSlider.h"
#include "runtime/layout/LayoutBuilder.h"
#include "services/GameConfig.h"
#include "services/assets/AssetManager.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Game.h"

#include <filesystem>
#include <gmock/gmock.h>

using namespace game;

namespace {

struct KeyCollector final : rt::LayoutSource {
    rt::Texture texture(std::string_view) override { return Singleton::assetManager().getTexture("heart"); }
    std::vector<rt::Texture> textures(std::string_view prefix) override { return {texture(prefix)}; }
    rt::Value style(std::string_view name) override { return BootstrapConfig::getLayout("styles")[name]; }
    void localize(rt::DisplayObject&, std::string_view key) override { keys.emplace(key); }

    std::set<std::string> keys;
};

struct TextKeys : testing::Test {
    TextKeys() { game.toHub(); }
    ~TextKeys() override {
        EXPECT_THAT(game.complaints(), Not(Contains(testing::HasSubstr("There is no text"))));
    }

    static void read(const std::string& key) { Singleton::textManager().getText(key); }
    void show(const rt::Ref<BaseUIBuilderPopup>& slider) {
        slider->displayPopUp();
        EXPECT_TRUE(slider->parent());
        slider->closePopUp();
    }

    test::Game game;
};

}  // namespace

TEST_F(TextKeys, of_every_layout_have_an_english_text) {
    KeyCollector collector;
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/layouts")) {
        const rt::Value& document = BootstrapConfig::getLayout(file.path().stem().string());
        try {
            if (document.has("layout")) rt::buildLayout(document, collector);
        } catch (const rt::LoadError& error) {
            // This test does not create the class to which the layout's named parts belong. The error about
            // that comes only after all texts have been set.
            EXPECT_THAT(error.what(), testing::StartsWith("Property name not defined")) << file;
        }
    }
    EXPECT_THAT(collector.keys, testing::Contains("badge_try")) << "a key that comes from a style";
    for (const std::string& key : collector.keys) read(key);
}

TEST_F(TextKeys, of_the_first_world_and_its_levels_have_an_english_text) {
    const Config<EpisodesConfigVO> worlds = BootstrapConfig::getEpisodeConfig();
    read(worlds->find(1)->title);
    for (const auto& [place, id] : worlds->find(1)->levelMap) {
        const LevelDef* level = BootstrapConfig::getLevelDictionary().find(id);
        ASSERT_TRUE(level) << id;
        show(rt::make<LevelStartSlider>(*level));
        for (const rt::Name end : {LevelEndSlider::WIN, LevelEndSlider::LOSE, LevelEndSlider::SHUFFLE_FAIL})
            show(rt::make<LevelEndSlider>(end, id, 1));
        for (const std::string& booster : level->pregame_boosters)
            for (const char* part : {"", "_desc"}) read(booster + part);
    }
    const rt::Value tips = BootstrapConfig::getConfig(ConfigsNames::LOADING_TIPS_CONFIG)["tips"];
    for (const rt::Value& tip : tips.elements()) read(tip["text"].toString());
}

TEST_F(TextKeys, of_every_world_have_an_english_text_and_every_order_has_its_icon) {
    LevelDictionary& levels = BootstrapConfig::getLevelDictionary();
    std::set<std::string> kindsShown;
    for (int number = 1; number <= Singleton::gameConfig().maxEpisodes(); ++number) {
        ASSERT_TRUE(levels.loadLevelFilesToLevelDict(levels.getLevelFiles(number)));
        const EpisodeDef world = *levels.getEpisodeConfig()->find(number);
        read(world.title);
        for (const auto& [place, id] : world.levelMap) {
            const LevelDef* level = levels.find(id);
            ASSERT_TRUE(level && !level->mode.empty()) << id;
            if (kindsShown.insert(level->mode + level->firstArmature()).second) {
                show(rt::make<LevelStartSlider>(*level));
                for (const char* end : {"_win_0", "_lose_0"}) read("levelendbody_" + level->mode + end);
            }
            if (const GoalPieces::Pieces goals = GoalPieces::goalsOf(*level)) {
                for (const auto& [icon, count] : *goals)
                    EXPECT_TRUE(Singleton::assetManager().hasTexture(icon)) << icon << ", level " << id;
            }
        }
    }
}
