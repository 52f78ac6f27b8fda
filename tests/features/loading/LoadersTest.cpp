#include "data/formats/Json.h"
#include "features/collections/CollectibleManager.h"
#include "features/collections/CollectionsAssetLoader.h"
#include "features/level/round/BoardService.h"
#include "features/level/screen/GameplayArmatureLoader.h"
#include "features/loading/OnDemandLoaderController.h"
#include "features/story/AssetLoaderController.h"
#include "services/bus/StartGameDef.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/User.h"
#include "support/Collections.h"
#include "support/Game.h"
#include "support/ModeLevels.h"
#include "ui/cast/LevelCast.h"

namespace {

using namespace game;
using testing::ElementsAre;

struct Loaders : testing::Test {
    Loaders() { game.toHub(); }
    static OnDemandLoaderController& onDemand() { return Singleton::onDemandLoaderController(); }
    rt::Action noting(std::string word) {
        return [this, word] { answers += word; };
    }

    test::Game game;
    std::string answers;
};

TEST_F(Loaders, a_scene_on_demand_is_loaded_once_and_again_after_a_sweep) {
    for (int time = 0; time < 2; ++time) {
        onDemand().enqueueOnDemand({"titleChristmas"});
        onDemand().loadOnDemand(noting("loaded "));
        EXPECT_EQ(answers, "");
        game.wait(3.5);
        onDemand().enqueueOnDemand({"titleChristmas"});
        onDemand().loadOnDemand(noting("at once"));
        EXPECT_EQ(std::exchange(answers, ""), "loaded at once");

        Singleton::assetLoader().enqueueTemporaryScenes({"uiMap"}, Sweep::Others, {});
        EXPECT_FALSE(onDemand().isSceneLoaded({"uiMap", "titleChristmas"}));
    }
}

TEST_F(Loaders, each_load_on_demand_is_answered_unless_all_are_cleared) {
    for (const char* scene : {"titleChristmas", "titleHalloween"}) {
        onDemand().enqueueOnDemand({scene});
        onDemand().loadOnDemand(noting(scene), "sameKey");
    }
    onDemand().unloadOnDemand({"titleChristmas"});
    game.wait(3.5);
    onDemand().enqueueOnDemand({"titleChristmas"});
    onDemand().loadOnDemand(noting("cleared"));
    onDemand().clearAll();
    game.wait(3.5);
    EXPECT_EQ(answers, "titleChristmastitleHalloween");
}

TEST_F(Loaders, a_vignette_loads_behind_an_overlay_that_goes_with_the_load) {
    AssetLoaderController& loader = AssetLoaderController::instance();
    loader.loadScenesForVignettesOnDemand(noting("loaded"));
    EXPECT_TRUE(game.waitFor(AssetLoaderController::OVERLAY_NAME, 0));
    game.wait(1);
    EXPECT_FALSE(game.shows(AssetLoaderController::OVERLAY_NAME));
    EXPECT_EQ(answers, "loaded");
}

TEST_F(Loaders, collectibles_are_listed_by_what_can_be_made_and_a_few_more_each_time) {
    std::vector<test::Component> components;
    for (int id = 1; id <= 14; ++id)
        components.push_back({"of C-" + std::to_string(id), "Common", "C-" + std::to_string(id)});
    test::collectionOf(
        components,
        R"({"C-1": {"enabled": false}, "C-2": {"event_id": "over"}, "C-12": {"event_id": "over"}})");
    test::obtain({"of C-11", "of C-12"});
    Singleton::user().setCollectionValue("C-4", 500);

    const auto idsOf = [](const auto& list) {
        std::vector<int> ids;
        for (const auto& collectible : list) ids.push_back(collectible.id);
        return ids;
    };
    CollectionsAssetLoader& loader = CollectionsAssetLoader::instance();
    loader.loadCollectiblesSprites(noting("loaded"));
    EXPECT_THAT(idsOf(loader.buildCollectionDataList().todo), ElementsAre(12, 11, 3, 5, 6, 7, 8, 9, 10));
    EXPECT_THAT(idsOf(loader.buildCollectionDataList().done), ElementsAre(4));
    EXPECT_FALSE(loader.isFullyLoaded() || Singleton::assetLoader().sceneExists("C-14"));
    loader.loadCollectiblesSprites();
    EXPECT_TRUE(loader.isFullyLoaded() && Singleton::assetLoader().sceneExists("C-14"));
    EXPECT_EQ(answers, "loaded");
}

TEST_F(Loaders, a_level_lists_its_cast_then_its_boosters_then_those_who_offer_moves) {
    const auto armaturesOf = [](const rt::Value& record) {
        LevelDef level = readLevel(record);
        level.boosters = {"row_breaker"};
        const auto cast = rt::make<LevelCast>(BoardService::instance().planOf(level));
        std::string list;
        for (const rt::Name name : GameplayArmatureLoader::getArmaturesForLevel(level, *cast))
            list.append(name.text()).append(" ");
        return list;
    };
    const std::string rest = "horizontal_booster OOMRasko OOMZivuzodedu OOMZivuzodeduCrate AYSZivuzodedu ";
    EXPECT_EQ(armaturesOf(test::bossLevel()), "bossTebbin " + rest);
    EXPECT_EQ(armaturesOf(test::runnerLevel()), "krzd_sign krzd_and_pimble krzd_and_pimble_front " + rest);
}

TEST_F(Loaders, boosters_and_costumes_name_their_armatures) {
    const std::string boosters[] = {"row_breaker", "unheard_of", "row_breaker"};
    EXPECT_THAT(GameplayArmatureLoader::getArmaturesForBoosters(boosters),
                ElementsAre(rt::Name("horizontal_booster"), rt::Name("horizontal_booster")));
    Singleton::bootstrapConfig().store("CostumeLookup",
                                       rt::parseJson(R"({"orlo": ["orlo_chef"], "vessa": ["vessa_ski"]})"));
    EXPECT_EQ(GameplayArmatureLoader::getCharacterNameFromCostume("vessa_ski"), "vessa");
    EXPECT_FALSE(GameplayArmatureLoader::getCharacterNameFromCostume("vessa"));
}

}  // namespace
