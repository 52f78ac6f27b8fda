#include "app/developer/DeveloperPages.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/GameConfig.h"
#include "services/assets/AssetSources.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/LevelLoaderHelper.h"

namespace game {

void scaleStage(float factor) {
    rt::Stage& stage = rt::runtime().stage();
    const StageSize size =
        GameConfig::getWrenlightStageSize(int(stage.windowSize().width), int(stage.windowSize().height));
    stage.setLogicalSize({std::trunc(float(size.width) * factor), std::trunc(float(size.height) * factor)});
    bus().send(NotificationType::STAGE_RESIZED);
}

void loadAllLevels(std::string_view callerId, rt::Action loaded) {
    std::vector<std::string> files;
    for (int world = 1; world <= Singleton::gameConfig().maxEpisodes(); ++world)
        std::ranges::copy(BootstrapConfig::getLevelDictionary().getLevelFiles(world),
                          std::back_inserter(files));
    // Then the worlds that no player can reach yet, because designers are still adding levels to them.
    for (int world = Singleton::gameConfig().maxEpisodes() + 1;; ++world) {
        std::string file = "episode_" + std::to_string(world);
        if (!findContent("levels/" + file + ".zobj")) break;
        files.push_back(std::move(file));
    }
    LevelLoaderHelper::getInstance().enqueueLevels(files);
    auto read = [files, loaded = std::move(loaded)] {
        BootstrapConfig::getLevelDictionary().loadLevelFilesToLevelDict(files);
        loaded();
    };
    Singleton::assetLoader().loadScenes(callerId, std::move(read), LoadDelay::None);
}

}  // namespace game
