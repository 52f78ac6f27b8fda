#include "services/assets/SceneAtOnce.h"

#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/assets/BaseAssetLoader.h"

namespace game {

void loadSceneAtOnce(std::string_view scene, std::string_view oneOfItsTextures) {
    if (Singleton::assetManager().hasTexture(oneOfItsTextures)) return;
    Singleton::assetLoader().enqueuePermanentScenes({std::string(scene)});
    Singleton::assetManager().loadQueueAtOnce();
}

}  // namespace game
