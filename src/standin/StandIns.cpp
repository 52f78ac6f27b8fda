#include "app/ServicesManager.h"
#include "standin/CRMManager.h"
#include "standin/CrashUploader.h"
#include "standin/DLCManager.h"
#include "standin/EventManager.h"
#include "standin/GS.h"
#include "standin/IronSourceManager.h"
#include "standin/PopupFlowManager.h"
#include "standin/PurchaseFlowManager.h"
#include "standin/QuietServices.h"
#include "standin/Rewards.h"
#include "standin/RoundServices.h"
#include "standin/SocialInterface.h"
#include "standin/StoreManager.h"
#include "standin/SubscriptionManager.h"
#include "standin/TrackingManager.h"
#include "standin/TutorialManager.h"
#include "standin/VantorMobileWrapper.h"
#include "standin/WinRewarders.h"

namespace game {

// clang-format off
IronSourceManager& Singleton::adVideoManager() { return service<IronSourceManager>(); }
AvatarsManager& Singleton::avatarsManager() { return service<AvatarsManager>(); }
CollectibleManager& Singleton::collectibleManager() { return service<CollectibleManager>(); }
CrashUploader& Singleton::crashUploader() { return service<CrashUploader>(); }
CriteriaManager& Singleton::criteriaManager() { return service<CriteriaManager>(); }
CRMManager& Singleton::crmManager() { return service<CRMManager>(); }
DailyBonusManager& Singleton::dailyBonusManager() { return service<DailyBonusManager>(); }
DLCManager& Singleton::dlcManager() { return service<DLCManager>(); }
EventManager& Singleton::eventManager() { return service<EventManager>(); }
EventRewardManager& Singleton::eventRewardManager() { return service<EventRewardManager>(); }
EveryoneHardManager& Singleton::everyoneHardManager() { return service<EveryoneHardManager>(); }
ExtraRewardManager& Singleton::extraRewardManager() { return service<ExtraRewardManager>(); }
GS& Singleton::gs() { return service<GS>(); }
LoggingManager& Singleton::loggingManager() { return service<LoggingManager>(); }
UINarrationManager& Singleton::narrationManager() { return service<UINarrationManager>(); }
NarrativeManager& Singleton::narrativeManager() { return service<NarrativeManager>(); }
NotificationsManager& Singleton::notificationsManager() { return service<NotificationsManager>(); }
PiggyBankManager& Singleton::piggyBankManager() { return service<PiggyBankManager>(); }
PlaySessionManager& Singleton::playSessionManager() { return service<PlaySessionManager>(); }
PopupFlowManager& Singleton::popupFlowManager() { return service<PopupFlowManager>(); }
PurchaseFlowManager& Singleton::purchaseFlowManager() { return service<PurchaseFlowManager>(); }
GenericQuestManager& Singleton::questManager() { return service<GenericQuestManager>(); }
RewardGeneralSystem& Singleton::rewardGeneralSystem() { return service<RewardGeneralSystem>(); }
SeasonalNarrativeManager& Singleton::seasonalNarrativeManager() { return service<SeasonalNarrativeManager>(); }
SIWAManager& Singleton::siwaManager() { return service<SIWAManager>(); }
SocialInterface& Singleton::socialInterface() { return service<SocialInterface>(); }
StoreManager& Singleton::storeManager() { return service<StoreManager>(); }
SubscriptionManager& Singleton::subscriptionManager() { return service<SubscriptionManager>(); }
TrackingManager& Singleton::trackingManager() { return service<TrackingManager>(); }
TutorialManager& Singleton::tutorialManager() { return service<TutorialManager>(); }
VantorMobileWrapper& Singleton::vantorMobile() { return service<VantorMobileWrapper>(); }
VignetteManager& Singleton::vignetteManager() { return service<VignetteManager>(); }
// clang-format on

}  // namespace game
