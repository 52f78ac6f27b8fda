#include "features/promotions/adverts/FacebookAdvertisementManager.h"

#include "services/GameConfig.h"
#include "services/device/bridge/TryNative.h"
#include "services/device/social/Facebook.h"

namespace game {
namespace {

const InAppAds& cloudAds() {
    return Facebook::instance().gamingServices().cloudGames.ads;
}

std::string placementId() {
    return Singleton::gameConfig().descriptor["cloudAdvertPlacementId"].toString();
}

}  // namespace

void FacebookAdvertisementManager::showVideo() {
    const auto loaded =
        guarded([this](const rt::Value& load) { load.has("error") ? onShowFailed() : showLoadedVideo(); });
    if (!tryNative([&] { cloudAds().loadRewardedVideo(placementId(), loaded); })) onShowFailed();
}

void FacebookAdvertisementManager::showLoadedVideo() {
    onOpened();
    const auto shown = guarded([this](const rt::Value& show) {
        if (!show.has("error")) onRewarded();
        onClosed();
    });
    if (!tryNative([&] { cloudAds().showRewardedVideo(placementId(), shown); })) onShowFailed();
}

}  // namespace game
