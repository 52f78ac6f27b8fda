// The locator's set-up phases. Services that only react to notifications are asked for here, so that they are
// listening from then on.
#include "app/BuildConfig.h"
#include "app/GameConfig.h"
#include "app/NotificationType.h"
#include "app/ServicesManager.h"
#include "app/screens/UIManager.h"
#include "app/startup/ConfirmedPayments.h"
#include "assets/BaseAssetLoader.h"
#include "config/BootstrapConfig.h"
#include "config/DeltaHandlerManager.h"
#include "config/FeaturesConfigVO.h"
#include "config/ServicesConfigVO.h"
#include "level/MatchStarter.h"
#include "player/LifeManager.h"
#include "player/User.h"
#include "runtime/clock/Ease.h"
#include "sound/Sounds.h"
#include "standin/collections/CollectibleManager.h"
#include "standin/device/VantorMobileWrapper.h"
#include "standin/events/EventManager.h"
#include "standin/gs/GS.h"
#include "standin/player/ExtraRewardManager.h"
#include "standin/player/PlaySessionManager.h"
#include "standin/player/Rewards.h"
#include "standin/promotions/IronSourceManager.h"
#include "standin/promotions/PopupFlowManager.h"
#include "standin/quests/GenericQuestManager.h"
#include "standin/social/Friends.h"
#include "standin/social/Identity.h"
#include "standin/store/PurchaseFlowManager.h"
#include "standin/store/RowFactories.h"
#include "standin/store/StoreManager.h"
#include "standin/tutorial/TutorialManager.h"

namespace game {
namespace {

// Rises a little above 1 and settles: three quadratic curves, a third of the time each.
float backDecelerate(float progress) {
    struct Segment {
        float start, control, end;
    };
    constexpr Segment SEGMENTS[] = {{0, 0.51f, 0.768f}, {0.768f, 1.026f, 1.032f}, {1.032f, 1.038f, 1}};
    const int index = std::clamp(int(progress * 3), 0, 2);
    const float t = progress * 3 - float(index);
    const Segment& segment = SEGMENTS[index];
    return std::lerp(std::lerp(segment.start, segment.control, t), std::lerp(segment.control, segment.end, t),
                     t);
}

class ConfigChangeRelay : public IService {
public:
    static constexpr rt::Name NAME = "ConfigChangeRelay";

    void injectDependencies(ServicesManager&) override {
        on(Singleton::gs(), GS::CONFIG_CHANGE,
           [] { Singleton::notificationDispatcher().send(NotificationType::GS_CONFIG_CHANGE); });
    }
};

void connectToBackend() {
    Singleton::service<ConfigChangeRelay>();
    Singleton::service<CurrencyTransactionsManager>().init();
    Singleton::service<ConfirmedPayments>();

    const std::string& token = Singleton::vantorMobile().deviceInfo.deviceToken;
    if (Singleton::buildConfig().MOBILE_BUILD && !token.empty())
        Singleton::gs().setIdentifier("deviceToken", token);
}

void repairEventProgress() {
    if (!BootstrapConfig::getFeaturesConfig()->checkForCorruptEventData) return;
    const rt::Value events = Singleton::gs().state()["events"];
    for (const auto& [id, stored] : events.members()) {
        if (stored.isBool()) continue;
        UserEventProgressVO progress{stored};
        progress.checkForCorruptData();
        Singleton::user().setEventProgress(progress.data);
    }
}

}  // namespace

void Singleton::preGSInitializedSetup() {
    assetManager();
    assetLoader();
}

void Singleton::postGSInitializedSetup() {
    onDemandLoaderController();
    servicesManager().setConfig(ServicesConfigVO::get()->definitions);
    deltaHandlerManager().setGsInited(true);
    popUpManager();
    popupFlowManager();
    uiManager();
    gameSetting();
    user().setup();
    purchaseFlowManager();
    service<StoreRowFactory>();
    service<UraniumStoreRowFactory>();
    service<InviteItemFactory>();
    rt::ease::add("BackDecelerate", rt::ease::custom(backDecelerate));
    playSessionManager();
    connectToBackend();
    if (gameConfig().VENDOR == VendorFlag::GOOGLE) service<GoogleServicesManager>().init();
    flags().postInited = true;
}

void Singleton::intermediateSetup() {
    collectibleManager().init();
}

void Singleton::postSetup() {
    questManager();
    notificationDispatcher().send(NotificationType::GENERIC_QUEST_MANAGER_CREATED);
    extraRewardManager();
    rewardGeneralSystem();
    soundManager().init();
}

void Singleton::init(rt::Container& container) {
    const GameConfig& config = gameConfig();
    tutorialManager().init();
    lifeManager().init(config.MAX_LIFE, config.MAX_LIFE_REWARD, config.LIFE_REPLENISH_TIME);
    playSessionManager().init();
    service<PassedFriendManager>();
    gameController();
    flags().inited = true;

    uiManager().init(container);
    adVideoManager().init();
    repairEventProgress();
    matchStarter().init();
}

}  // namespace game
