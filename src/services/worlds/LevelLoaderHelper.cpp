#include "services/worlds/LevelLoaderHelper.h"

#include "services/ServicesManager.h"
#include "services/assets/BaseAssetLoader.h"

namespace game {

LevelLoaderHelper& LevelLoaderHelper::getInstance() {
    return Singleton::service<LevelLoaderHelper>();
}

void LevelLoaderHelper::enqueueLevels(const std::vector<std::string>& fileNames) {
    Singleton::assetLoader().enqueueLevels(_replacer.getEpisodesToLoad(fileNames));
}

void LevelLoaderHelper::unloadReplacementLevels() {
    Singleton::assetLoader().unloadScenes(_replacer.getReplacementEpisodesLoaded());
}

}  // namespace game
