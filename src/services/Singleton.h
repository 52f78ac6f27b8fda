// Gives every part of the game access to every other part.
//
// Services are only declared here. Each getter is defined next to its class, so that this header includes no
// other header of the game and rarely changes:
//
//     LifeManager& Singleton::lifeManager() { return servicesManager().getService<LifeManager>(); }
//
// Singleton owns the settings, the bus and all services, and creates them on first use. shutDown destroys
// them, and the next use starts from the defaults again.
#pragma once
#include <functional>
#include <string_view>

namespace rt {
class Container;
class EventDispatcher;
class Value;
}  // namespace rt

namespace game {

struct BuildConfig;
struct DevicePerformanceCapabilities;
struct GameConfig;
struct SessionFlagsVO;

class AnimationManager;
class AssetManager;
class AvatarsManager;
class BaseAssetLoader;
class BootstrapConfig;
class BoxResetManager;
class CRMManager;
class CollectibleManager;
class ConfigsModifier;
class CrashUploader;
class CriteriaManager;
class DLCManager;
class DailyBonusManager;
class DailyLoginManager;
class DebugEventsLoader;
class DeltaHandlerManager;
class DioramaManager;
class EventManager;
class EventRewardManager;
class EveryoneHardManager;
class ExtraRewardManager;
class FLPopUpManager;
class FacebookCloudServiceManager;
class FirstTryWinManager;
class FontsManager;
class GS;
class GameCommandDispatcher;
class GameController;
class GameEffectManager;
class GameSetting;
class GameSocialHelper;
class GenericQuestManager;
class HeistManager;
class IronSourceManager;
class LifeManager;
class LocalPersist;
class LoggingManager;
class MatchStarter;
class MysteryBoxLoaderController;
class NarrativeManager;
class NotificationsManager;
class OnDemandLoaderController;
class ParticleEffects;
class PiggyBankManager;
class PlaySessionManager;
class PopupFlowManager;
class PurchaseFlowManager;
class PurchasePopupsFlow;
class RatingManager;
class RewardGeneralSystem;
class SIWAManager;
class SeasonalNarrativeManager;
class ServerTimeManager;
class ServicesManager;
class SkeletonAnimationManager;
class SocialInterface;
class Sounds;
class StickerManager;
class StoreManager;
class SubscriptionManager;
class TextManager;
class ThemeManager;
class TimerManager;
class TrackingManager;
class TutorialManager;
class UIManager;
class UINarrationManager;
class UnlimitedBoosterManager;
class User;
class VantorMobileWrapper;
class VignetteManager;

class Singleton {
public:
    static ServicesManager& servicesManager();
    template <class T> static T& service();  // a service without a getter; defined in ServicesManager.h
    static rt::EventDispatcher& notificationDispatcher();  // the bus; see NotificationType.h

    // Settings of this run
    static GameConfig& gameConfig();
    static BuildConfig& buildConfig();
    static SessionFlagsVO& sessionFlags();
    static DevicePerformanceCapabilities& devicePerformanceCapabilities();
    static rt::Value& gsDescriptor();

    // Application, configuration and texts
    static UIManager& uiManager();
    static GameCommandDispatcher& gameCommandDispatcher();
    static BootstrapConfig& bootstrapConfig();
    static DeltaHandlerManager& deltaHandlerManager();
    static ConfigsModifier& configsModifier();
    static TextManager& textManager();
    static FontsManager& fontsManager();
    static ThemeManager& themeManager();
    static EveryoneHardManager& everyoneHardManager();

    // Assets, sound and interface
    static AssetManager& assetManager();
    static BaseAssetLoader& assetLoader();
    static OnDemandLoaderController& onDemandLoaderController();
    static DLCManager& dlcManager();
    static Sounds& soundManager();
    static GameSetting& gameSetting();
    static FLPopUpManager& popUpManager();
    static ParticleEffects& particleEffects();
    static SkeletonAnimationManager& skeletonAnimationManager();

    // Playing a level
    static GameController& gameController();
    static AnimationManager& animationManager();
    static GameEffectManager& gameEffectManager();
    static MatchStarter& matchStarter();
    static UnlimitedBoosterManager& unlimitedBoosterManager();
    static FirstTryWinManager& firstTryWinManager();
    static TutorialManager& tutorialManager();
    static UINarrationManager& narrationManager();

    // The player, the phone and the servers
    static GS& gs();
    static User& user();
    static LifeManager& lifeManager();
    static LocalPersist& localPersist();
    static PlaySessionManager& playSessionManager();
    static ServerTimeManager& serverTimeManager();
    static TimerManager& timerManager();
    static RewardGeneralSystem& rewardGeneralSystem();
    static ExtraRewardManager& extraRewardManager();
    static VantorMobileWrapper& vantorMobile();
    static NotificationsManager& notificationsManager();
    static CrashUploader& crashUploader();
    static TrackingManager& trackingManager();
    static LoggingManager& loggingManager();
    static FacebookCloudServiceManager& facebookCloudServiceManager();

    // Promotions and the store
    static PopupFlowManager& popupFlowManager();
    static CriteriaManager& criteriaManager();
    static CRMManager& crmManager();
    static IronSourceManager& adVideoManager();
    static StoreManager& storeManager();
    static PurchaseFlowManager& purchaseFlowManager();
    static PurchasePopupsFlow& purchasePopupsFlow();
    static SubscriptionManager& subscriptionManager();
    static PiggyBankManager& piggyBankManager();
    static RatingManager& ratingManager();

    // Around the levels
    static EventManager& eventManager();
    static EventRewardManager& eventRewardManager();
    static DebugEventsLoader& debugEventsLoader();
    static DioramaManager& dioramaManager();
    static NarrativeManager& narrativeManager();
    static SeasonalNarrativeManager& seasonalNarrativeManager();
    static VignetteManager& vignetteManager();
    static GenericQuestManager& questManager();
    static DailyLoginManager& dailyLoginManager();
    static DailyBonusManager& dailyBonusManager();
    static StickerManager& stickerManager();
    static CollectibleManager& collectibleManager();
    static MysteryBoxLoaderController& mysteryBoxLoaderController();
    static BoxResetManager& boxResetManager();
    static HeistManager& heistManager();

    // Friends
    static SocialInterface& socialInterface();
    static GameSocialHelper& gameSocialHelper();
    static AvatarsManager& avatarsManager();
    static SIWAManager& siwaManager();

    // The set-up phases, in the order in which the start runs them
    static void preGSInitializedSetup();
    static void postGSInitializedSetup();
    static void intermediateSetup();
    static void postSetup();
    static void init(rt::Container&);  // call it when the player leaves the title screen
    static void shutDown();

    static bool gsInited() { return flags().gsInited; }
    static bool postInited() { return flags().postInited; }
    static bool inited() { return flags().inited; }
    static bool networkAvailable() { return flags().networkAvailable; }
    static bool appInBackground() { return flags().appInBackground; }
    static bool appActive() { return flags().appActive; }
    static void setGsInited() { flags().gsInited = true; }
    static void setAppActive(bool active) { flags().appActive = active; }
    static void setNetworkAvailable(bool);
    static void setAppInBackground(bool);

    static void executeInForeground(std::function<void()> task);  // now, or when the game is visible again

    enum class Offline { Skip, OpenAnyway };
    static void openPage(std::string_view url, Offline = Offline::Skip);  // http and https only

private:
    struct Flags {
        bool gsInited = false;
        bool postInited = false;
        bool inited = false;
        bool networkAvailable = true;
        bool appInBackground = false;
        bool appActive = true;
    };
    struct State;
    static State& state();
    static Flags& flags();
};

inline rt::EventDispatcher& bus() {
    return Singleton::notificationDispatcher();
}

}  // namespace game
