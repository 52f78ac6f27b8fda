#include "features/diorama/progression/DioramaDLCHelper.h"

#include "features/diorama/scene/DioramaNewBackground.h"
#include "services/Singleton.h"
#include "services/assets/AssetLoaderCallersId.h"
#include "services/assets/AssetManager.h"
#include "services/assets/BaseAssetLoader.h"

namespace game {

void DioramaDLCHelper::build() {
    if (_settings.dlcAsset.empty() || Singleton::assetManager().hasTexture(_settings.dlcAsset)) return;
    BaseAssetLoader& loader = Singleton::assetLoader();
    loader.enqueuePermanentScenes({_settings.dlcAsset});  // the hub frees temporary scenes when it loads
    loader.loadScenes(
        AssetLoaderCallersId::ASSET_LOADER_CONTROLLER_LOAD_SCENES_ON_DEMAND, [] {}, LoadDelay::None);
}

rt::Ref<DioramaNewBackground> DioramaDLCHelper::getDioramaDLCBackground() const {
    return rt::make<DioramaNewBackground>(DioramaDLC(_settings.dlcLayout));
}

}  // namespace game
