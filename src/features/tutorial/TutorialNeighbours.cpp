#include "features/tutorial/TutorialNeighbours.h"

#include "features/album/StickerManager.h"
#include "features/collections/CollectionsConfigVO.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/social/FacebookManager.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/store/StoreScreenController.h"
#include "features/story/AssetLoaderController.h"
#include "features/story/Narrative.h"
#include "features/story/Vignettes.h"
#include "features/tutorial/TutorialManager.h"
#include "services/BuildConfig.h"
#include "services/ServicesManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/SocialNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/User.h"

namespace game::TutorialNeighbours {
namespace {

using namespace NotificationType;
using Manager = TutorialManager;

bool avatarsWereShown() {
    return Singleton::user().getFeatureData("Avatars", "avatarFTUE").toBool();
}

bool isOfTheStore(const TutorialDef& tutorial) {
    return tutorial.id == Manager::FTUE_STORE || tutorial.id == Manager::FTUE_EXPANDED_STORE;
}

}  // namespace

bool featureWants(const TutorialDef& tutorial) {
    const User& user = Singleton::user();
    const std::string& id = tutorial.id;
    if (tutorial.type == Manager::TRIGGER) {
        if (id == Manager::FTUE_ALBUM) return !Singleton::stickerManager().stickerAlbumFTUEShow();
        if (id == Manager::FTUE_ALBUM_PART_2)
            return Singleton::stickerManager().stickerAlbumFTUEShow() &&
                   !Singleton::stickerManager().stickerAlbumPart2FTUEShow();
    }
    if (tutorial.type != Manager::MAP) return true;
    if (id == Manager::FTUE_AVATARS) return !avatarsWereShown() && Singleton::avatarsManager().enabled();
    if (id == Manager::FTUE_NARRATIVE)
        return !user.narrativeFTUEShown() && Singleton::narrativeManager().enabled();
    if (id == Manager::FTUE_COLLECTIONS)  // its gift is given once
        return !user.getOneTimeSeen(id) && user.getBoxPurchases(CollectionsConfigVO::get()->tutorialBox) == 0;
    if (id == Manager::FTUE_QUEST)
        return !user.questFTUEShown() && user.unlockedLevelId() <= tutorial.numericId;
    if (isOfTheStore(tutorial))
        return !user.storeFTUEShown() && StoreScreenController::isTutorialAvailable(id);
    return true;
}

void noteSkipped(const TutorialDef& tutorial) {
    User& user = Singleton::user();
    if (tutorial.id == Manager::FTUE_AVATARS && !avatarsWereShown()) {
        bus().send(FTUE_COMPLETE);
        user.setFeatureData("Avatars", "avatarFTUE", true);
        Singleton::avatarsManager().checkUnlockedAvatars(AvatarsManager::From::Tutorial);
    }
    if (tutorial.id == Manager::FTUE_NARRATIVE) bus().send(NARRATIVE_FTUE_SET_DOWN);
    if (tutorial.id == Manager::FTUE_COLLECTIONS) user.setOneTimeSeen(tutorial.id);
    if (tutorial.id == Manager::FTUE_QUEST) user.setQuestFTUEShown(true);
    if (isOfTheStore(tutorial)) user.setStoreFTUEShown(true);
}

void release(const TutorialDef& tutorial) {
    if (isOfTheStore(tutorial)) bus().send(STORE_FTUE_ACTIVE, rt::Value::object({{"ftueActive", false}}));
}

bool storyIsSwitchedOn() {
    return Singleton::narrativeManager().switchedOn();
}

bool hasCompleteQuest() {
    return Singleton::questManager().hasUnclaimedQuest();
}

void playVignette(std::string_view key) {
    const auto goOn = [] { bus().send(TAP); };
    if (storyIsSwitchedOn()) return goOn();
    AssetLoaderController::instance().loadScenesForVignettesOnDemand(
        [goOn, key = std::string(key)] {
            rt::make<VignettePopup>(key, goOn, VignetteOptions{.reloadWorldAssets = true})->displayPopUp();
        },
        key);
}

void offerToConnect() {
    const bool mayConnect =
        !FacebookManager::instance().connected() && Singleton::buildConfig().FACEBOOK_ENABLE;
    if (!mayConnect || !Singleton::popupFlowManager().fbConnectPopup()) bus().send(FB_CONNECT_POPUP_CLOSE);
}

}  // namespace game::TutorialNeighbours
