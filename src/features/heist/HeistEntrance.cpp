// Opens the heist from its badge, from a quest and from the popup of a special moment.
#include "features/heist/HeistManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"
#include "services/device/PlatformUtil.h"
#include "services/player/User.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/popups/NamedPopups.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {
namespace {

void showHeistPopup() {
    HeistManager& heist = Singleton::heistManager();
    bus().send(NotificationType::HIDE_LOADING_POPUP);
    if (heist.isNew()) return heist.introduce();
    if (heist.heistConfigVO()->showSeasonCoverOnMap || heist.lastSeasonCoverViewed())
        return void(NamedPopups::queueFirst("HeistIntroPopup"));
    heist.showSeasonCover();
}

void loadHeistThenShowIt() {
    Singleton::heistManager().enqueueAssets();
    bus().send(NotificationType::SHOW_LOADING_POPUP);
    const auto loaded = [] {
        Singleton::skeletonAnimationManager().processLoadedSkeletons();
        if (Singleton::heistManager().areHeistAssetsLoaded()) return showHeistPopup();
        bus().send(NotificationType::HIDE_LOADING_POPUP);
        rt::make<NetworkUnavailablePopup>()->insertFirstInQueue();
    };
    Singleton::assetLoader().loadScenes("heistBadge", loaded, LoadDelay::None);
}

}  // namespace

bool HeistManager::isNew() const {
    return isHeistActive() && !Singleton::user().isPopupShowed("HeistFTUE");
}

void HeistManager::introduce() const {
    if (!isNew() || !NamedPopups::queueOnce("HeistHelpPopup")) return;
    NamedPopups::queue("HeistIntroPopup");
    Singleton::user().setFeatureData("Heist", "lastHeistSeasonCoverViewed", -1);
}

// On Android, the hub does not load the heist's scenes, so they may have to be loaded first.
void HeistManager::showEntrance() const {
    Singleton::trackingManager().mainMapBadgeClicked("Heist", "");
    if (!PlatformUtil::isAndroid()) return showHeistPopup();
    if (isHeistActive()) areHeistAssetsLoaded() ? showHeistPopup() : loadHeistThenShowIt();
}

}  // namespace game
