// Singleton's set-up phases. They also create the services that only react to messages, so that these listen
// from then on.
#include "features/collections/CollectibleManager.h"
#include "features/events/EventManager.h"
#include "features/events/cascade/CascadeSalesPurchaseController.h"
#include "features/level/MatchStarter.h"
#include "features/navigation/UIManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/ExtraRewardManager.h"
#include "features/rewards/Rewards.h"
#include "features/social/PassedFriendManager.h"
#include "features/social/identity/GoogleServicesManager.h"
#include "features/social/mail/MailSlideout.h"
#include "features/store/ConfirmedPayments.h"
#include "features/store/CurrencyTransactionsManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/RowFactories.h"
#include "features/store/StoreManager.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/clock/Ease.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"
#include "services/bus/QuestNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/ConfigsModifier.h"
#include "services/config/DeltaHandlerManager.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/ServicesConfigVO.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/PlaySessionManager.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"

namespace game {
namespace {

// Rises a little above 1 and ends at 1. It consists of three quadratic curves, each a third of the time.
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
        on(Singleton::gs(), GS::CONFIG_CHANGE, [] { bus().send(NotificationType::GS_CONFIG_CHANGE); });
    }
};

void connectToBackend() {
    Singleton::service<ConfigChangeRelay>();
    Singleton::service<CurrencyTransactionsManager>().init();
    Singleton::service<ConfirmedPayments>();

    const std::string token = Singleton::vantorMobile().deviceInfo().deviceToken;
    if (Singleton::buildConfig().MOBILE_BUILD && !token.empty())
        Singleton::gs().setIdentifier("deviceToken", token);
}

void repairEventProgress() {
    if (!BootstrapConfig::getFeaturesConfig()->checkForCorruptEventData) return;
    const rt::Value events = Singleton::gs().state()["events"];
    for (const auto& [id, stored] : events.members()) {
        if (stored.isBool()) continue;
        UserEventProgressVO::edit(id, &UserEventProgressVO::checkForCorruptData);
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
    configsModifier().tryEnable();  // before any service reads a document, because some read theirs only once
    popUpManager();
    popupFlowManager();
    uiManager();
    gameSetting();
    user().setup();
    purchaseFlowManager();
    service<StoreRowFactory>();
    service<UraniumStoreRowFactory>();
    rt::ease::add("BackDecelerate", rt::ease::custom(backDecelerate));
    playSessionManager();
    timerManager();
    connectToBackend();
    if (gameConfig().VENDOR == VendorFlag::GOOGLE) service<GoogleServicesManager>().init();
    flags().postInited = true;
}

void Singleton::intermediateSetup() {
    collectibleManager().init();
    stickerManager();
}

void Singleton::postSetup() {
    questManager();
    notificationDispatcher().send(NotificationType::GENERIC_QUEST_MANAGER_CREATED);
    dailyLoginManager();
    extraRewardManager();
    unlimitedBoosterManager();
    rewardGeneralSystem().setAssetManager(assetManager());
    soundManager().init();
}

void Singleton::init(rt::Container& container) {
    tutorialManager().init();
    lifeManager().initFromConfig();
    playSessionManager().init();
    service<PassedFriendManager>();
    service<MailSlideout>();
    gameController();
    flags().inited = true;
    service<CascadeSalesPurchaseController>();
    storeManager().grantHeldPurchases();

    uiManager().init(container);
    adVideoManager().init();
    repairEventProgress();
    matchStarter().init();
}

}  // namespace game
