// Reports sessions, tutorial steps, Vessa's savings and gifts between friends to the analytics.
#include "features/collections/CollectibleManager.h"
#include "features/notifications/NotificationsManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/store/PiggyBankManager.h"
#include "features/store/SubscriptionManager.h"
#include "features/tracking/Facts.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/ScreenID.h"
#include "services/ServicesManager.h"
#include "services/analytics/AnalyticsHooks.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/VersionChangeNotifier.h"
#include "services/player/User.h"

#include <cmath>

namespace game {

using namespace AnalyticsHooks;
using rt::Value;

namespace {

Value collectionCompletion() {
    double total = 0, owned = 0;
    const Value pieces = Singleton::user().collectionPieces();
    for (const auto& [list, enabled] : Singleton::collectibleManager().enabledCollectionsByList()) {
        total += enabled;
        owned += pieces[list].toDouble();
    }
    return total > 0 ? std::clamp(std::round(owned * 10'000 / total) / 100, 0.0, 100.0) : Value();
}

std::optional<TutorialStep> currentStep() {
    const TutorialStep* step = Singleton::tutorialManager().tutorialStep();
    return step ? std::optional(*step) : std::nullopt;
}

Value aboutStep(int stepNum, const std::optional<TutorialStep>& step) {
    Value map = Value::object({{"step_num", stepNum}});
    if (step) map.set("tutorial_type", step->where).set("step_id", step->what);
    if (const User& user = Singleton::user(); user.inited())
        map.set("level_cd", user.unlockedLevelId()).set("room_id", user.currentLevelId());
    return map;
}

Value aboutSavings() {
    return Value::object({{"event_id", "vessasSavings"},
                          {"task_id", "vessasSavings"},
                          {"task_req_qty", Singleton::piggyBankManager().totalScore()}});
}

}  // namespace

void TrackingManager::initListeners() {
    using namespace NotificationType;
    on(Singleton::tutorialManager(), TUTORIAL_STEP_COMPLETE,
       [this] { gameTutorialstep(CURRENT_STEP, currentStep()); });
    on(bus(), STORE_BUY,
       [this](const StoreSale& sale) { onStoreBuy(Value(sale.item).set("mtx", sale.mtx)); });
    on(bus(), EPISODE_UNLOCKED, [this](const NewLevel& world) { gameEpisodeUnlock(world.newLevel); });
    on(bus(), MAP_READY, [this] { flush(); });
}

bool TrackingManager::isOnHub() {
    return Singleton::inited() && ScreenID::active() == "mainMapScreen";
}

void TrackingManager::sessionData(Text backendId, Text tokenId, Text gsAndroidId, Text judi) {
    const VersionChangeNotifier& version = Singleton::service<VersionChangeNotifier>();
    const DeviceInfo device = Singleton::vantorMobile().deviceInfo();
    Map map = Map::object({{"session_type", version.isInstalled()      ? "IN"
                                            : version.versionChanged() ? "UP"
                                                                       : "NONE"}});
    map.set("backend_id", ifGiven(backendId)).set("token_id", ifGiven(tokenId));
    map.set("gs_android_id", ifGiven(gsAndroidId)).set("judi", ifGiven(judi));
    if (PlatformUtil::isAndroid()) map.set("advertiser_id", ifGiven(device.idfa)).set("abi", device.abi);
    map.set("source", ifGiven(Singleton::notificationsManager().source()))
        .set("loc", ifGiven(Singleton::gameConfig().language));
    map.set("vipActive", Singleton::subscriptionManager().isSubscriptionActive());
    map.set("connection_type", device.connectionType.empty() ? "none" : device.connectionType);
    map.set("collection_completion", collectionCompletion()).set("zivuzodedu", tracking::helicopterOffer());
    if (const AvatarsManager& avatars = Singleton::avatarsManager(); avatars.enabled())
        map.set("avatars", Map::object({{"avatar_id", avatars.selectedId()},
                                        {"avatars", avatars.percentAvatarsUnlocked()}}));
    pushToTrackingLib(SESSION_DATA, map);
}

void TrackingManager::gameTutorialstep(int stepNum, const std::optional<TutorialStep>& step) {
    Map map =
        aboutStep(stepNum == CURRENT_STEP ? Singleton::tutorialManager().getTrackingId() : stepNum, step);
    if (step) map.set("hm_ftue_num", step->hm_ftue_num).set("where", step->where).set("what", step->what);
    pushToTrackingLib(GAME_TUTORIALSTEP, map);
}

void TrackingManager::gameTutorialskip(int stepNum) {
    pushToTrackingLib(GAME_TUTORIALSKIP, aboutStep(stepNum, currentStep()));
}

void TrackingManager::vessasSavingsStart() {
    taskStart(aboutSavings());
}

void TrackingManager::vessasSavingsProgress(int newScore) {
    const int capacity = Singleton::piggyBankManager().totalScore();
    Map map = aboutSavings()
                  .set("level_cd", levelCd())
                  .set("task_assig_qty", newScore)
                  .set("comp_rate", share(newScore, capacity) * 100);
    if (newScore >= capacity) map.set("tot_time", double(rt::now()) / 1000);
    taskUpdate(map);
}

void TrackingManager::socialAskGift(Text giftId, std::span<const std::string> to, Text requestId) {
    trackGifts(Singleton::socialInterface().isFacebookConnected() ? SOCIAL_ASKGIFT : TOVREL_ASKGIFT, giftId,
               to, requestId);
}

void TrackingManager::socialSendGift(Text giftId, std::span<const std::string> to, Text requestId) {
    trackGifts(Singleton::socialInterface().isFacebookConnected() ? SOCIAL_SENDGIFT : TOVREL_SENDGIFT, giftId,
               to, requestId);
}

void TrackingManager::trackGifts(Text event, Text giftId, std::span<const std::string> to, Text requestId) {
    const bool isOnTheNetwork = Singleton::socialInterface().isFacebookConnected();
    Map map = Map::object({{"level_cd", levelCd()}, {"room_id", roomId()}, {"gift_id", giftId}})
                  .set("request_id", ifGiven(requestId));
    for (const std::string& recipient : to) {
        pushToTrackingLib(event, map.set("recipient_id", recipient));
        if (isOnTheNetwork && !SocialDataManager::instance().friends().isInstalled(recipient))
            pushToTrackingLib(SOCIAL_INVITE, map);
    }
}

}  // namespace game
