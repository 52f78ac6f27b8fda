#include "features/events/activation/Providers.h"

#include "features/album/StickerManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/assets/DLCManager.h"
#include "services/player/User.h"

namespace game {

rt::Milliseconds TimeWrapper::getTime() const {
    return rt::now();
}

bool NetworkWrapper::isNetworkAvailable() const {
    return Singleton::networkAvailable();
}

bool DLCWrapper::isDownloaded(const std::vector<std::string>& atlases) const {
    const DLCManager& downloads = Singleton::dlcManager();
    return isAllDownloaded() || std::ranges::all_of(atlases, [&downloads](const std::string& atlas) {
               return downloads.isAtlasDownloaded(atlas);
           });
}

bool DLCWrapper::isAllDownloaded() const {
    return Singleton::dlcManager().isDLCDownloaded();
}

bool StickersWrapper::isDownloaded(const std::vector<std::string>& ids) const {
    return std::ranges::all_of(ids, &StickerManager::isStickerDownloaded);
}

bool StickersWrapper::isAllDownloaded() const {
    return Singleton::stickerManager().stickerAssetsDownloaded();
}

int UserLevelWrapper::getUserCurrentLevel() const {
    return Singleton::user().unlockedLevelId();
}

int UserLevelWrapper::getMaxLevelAvailable() const {
    return Singleton::user().maxLevel();
}

void AssetLoaderWrapper::load(const std::vector<std::string>& scenes) const {
    Singleton::assetLoader().enqueueTemporaryScenes(scenes, Sweep::Nothing);
}

rt::Value UserFeatureWrapper::setFeatureData(std::string_view key, rt::Value data) const {
    return Singleton::user().setFeatureData(_featureName, key, std::move(data));
}

rt::Value UserFeatureWrapper::getFeatureData(std::string_view key) const {
    return Singleton::user().getFeatureData(_featureName, key);
}

}  // namespace game
