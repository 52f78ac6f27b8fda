/*
 * Defines the Singleton accessors for a large group of services, each passing on what service
 * gives for its type. Gathering them here means callers need only the accessor's declaration,
 * while this file pulls in the headers of the concrete classes. No accessor sets its service up:
 * where a class has an init, somebody still has to call it.
 */
#include "app/ServicesManager.h"
#include "standin/analytics/TrackingManager.h"
#include "standin/assets/DLCManager.h"
#include "standin/assets/OnDemandLoaderController.h"
#include "standin/collections/CollectibleManager.h"
#include "standin/collections/MysteryBoxLoaderController.h"
#include "standin/device/CrashUploader.h"
#include "standin/device/Notifications.h"
#include "standin/device/VantorMobileWrapper.h"
#include "standin/events/EventManager.h"
#include "standin/events/EventRewardManager.h"
#include "standin/gs/GS.h"
#include "standin/level/Boosters.h"
#include "standin/levels/DifficultyTuning.h"
#include "standin/player/ExtraRewardManager.h"
#include "standin/player/PlaySessionManager.h"
#include "standin/player/Rewards.h"
#include "standin/promotions/CRMManager.h"
#include "standin/promotions/CriteriaManager.h"
#include "standin/promotions/IronSourceManager.h"
#include "standin/promotions/PopupFlowManager.h"
#include "standin/quests/DailyBonusManager.h"
#include "standin/quests/GenericQuestManager.h"
#include "standin/settings/LoggingManager.h"
#include "standin/social/Friends.h"
#include "standin/social/SocialInterface.h"
#include "standin/store/PiggyBankManager.h"
#include "standin/store/PurchaseFlowManager.h"
#include "standin/store/StoreManager.h"
#include "standin/store/SubscriptionManager.h"
#include "standin/story/Narrative.h"
#include "standin/story/Vignettes.h"
#include "standin/tutorial/TutorialManager.h"

namespace game {

// clang-format off
IronSourceManager& Singleton::adVideoManager() { return service<IronSourceManager>(); }
// The template argument picks the service and has to agree with the return type, in this line and
// the ones below.
AvatarsManager& Singleton::avatarsManager() { return service<AvatarsManager>(); }
// To add a service, declare its accessor in Singleton, include its header above and add a line
// here.
CollectibleManager& Singleton::collectibleManager() { return service<CollectibleManager>(); }
CrashUploader& Singleton::crashUploader() { return service<CrashUploader>(); }
CriteriaManager& Singleton::criteriaManager() { return service<CriteriaManager>(); }
CRMManager& Singleton::crmManager() { return service<CRMManager>(); }
DailyBonusManager& Singleton::dailyBonusManager() { return service<DailyBonusManager>(); }
DLCManager& Singleton::dlcManager() { return service<DLCManager>(); }
// Callers share the list of active events through this reference, so an event activated in one
// place is seen in the others.
EventManager& Singleton::eventManager() { return service<EventManager>(); }
EventRewardManager& Singleton::eventRewardManager() { return service<EventRewardManager>(); }
EveryoneHardManager& Singleton::everyoneHardManager() { return service<EveryoneHardManager>(); }
ExtraRewardManager& Singleton::extraRewardManager() { return service<ExtraRewardManager>(); }
// User, LocalPersist and SocialInterface all reach the saved data through this accessor. GS must
// have had its init before their changes reach the file.
GS& Singleton::gs() { return service<GS>(); }
LoggingManager& Singleton::loggingManager() { return service<LoggingManager>(); }
// The accessor drops the UI prefix of its class, so search for both names when tracing callers.
UINarrationManager& Singleton::narrationManager() { return service<UINarrationManager>(); }
MysteryBoxLoaderController& Singleton::mysteryBoxLoaderController() { return service<MysteryBoxLoaderController>(); }
NarrativeManager& Singleton::narrativeManager() { return service<NarrativeManager>(); }
// Only this notifications class gets an accessor here; the local and the asking ones do not.
NotificationsManager& Singleton::notificationsManager() { return service<NotificationsManager>(); }
OnDemandLoaderController& Singleton::onDemandLoaderController() { return service<OnDemandLoaderController>(); }
PiggyBankManager& Singleton::piggyBankManager() { return service<PiggyBankManager>(); }
PlaySessionManager& Singleton::playSessionManager() { return service<PlaySessionManager>(); }
// The loading flag works only if everybody uses this one manager, since a second object would keep
// a flag of its own.
PopupFlowManager& Singleton::popupFlowManager() { return service<PopupFlowManager>(); }
PurchaseFlowManager& Singleton::purchaseFlowManager() { return service<PurchaseFlowManager>(); }
// The accessor is shorter than the class name: questManager hands out the GenericQuestManager.
GenericQuestManager& Singleton::questManager() { return service<GenericQuestManager>(); }
RewardGeneralSystem& Singleton::rewardGeneralSystem() { return service<RewardGeneralSystem>(); }
SeasonalNarrativeManager& Singleton::seasonalNarrativeManager() { return service<SeasonalNarrativeManager>(); }
SIWAManager& Singleton::siwaManager() { return service<SIWAManager>(); }
SocialInterface& Singleton::socialInterface() { return service<SocialInterface>(); }
StoreManager& Singleton::storeManager() { return service<StoreManager>(); }
SubscriptionManager& Singleton::subscriptionManager() { return service<SubscriptionManager>(); }
TrackingManager& Singleton::trackingManager() { return service<TrackingManager>(); }
// Tutorial and narration are separate services, so a reset of the narration does not touch this
// one.
TutorialManager& Singleton::tutorialManager() { return service<TutorialManager>(); }
UnlimitedBoosterManager& Singleton::unlimitedBoosterManager() { return service<UnlimitedBoosterManager>(); }
// Another accessor whose name differs from its class, here by the missing Wrapper.
VantorMobileWrapper& Singleton::vantorMobile() { return service<VantorMobileWrapper>(); }
// The set of enabled scenes belongs to this object, so keys inserted through the reference count
// for later checks by other callers.
VignetteManager& Singleton::vignetteManager() { return service<VignetteManager>(); }
// clang-format on

}  // namespace game
