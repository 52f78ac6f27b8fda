#include "app/ServicesManager.h"
#include "standin/CRMManager.h"
#include "standin/CrashUploader.h"
#include "standin/EventManager.h"
#include "standin/FirstTryWinManager.h"
#include "standin/GS.h"
#include "standin/IronSourceManager.h"
#include "standin/PopupFlowManager.h"
#include "standin/SocialInterface.h"
#include "standin/SubscriptionManager.h"
#include "standin/TrackingManager.h"
#include "standin/TutorialManager.h"
#include "standin/VantorMobileWrapper.h"

namespace game {

// clang-format off
IronSourceManager& Singleton::adVideoManager() { return service<IronSourceManager>(); }
CrashUploader& Singleton::crashUploader() { return service<CrashUploader>(); }
CRMManager& Singleton::crmManager() { return service<CRMManager>(); }
EventManager& Singleton::eventManager() { return service<EventManager>(); }
FirstTryWinManager& Singleton::firstTryWinManager() { return service<FirstTryWinManager>(); }
GS& Singleton::gs() { return service<GS>(); }
LoggingManager& Singleton::loggingManager() { return service<LoggingManager>(); }
UINarrationManager& Singleton::narrationManager() { return service<UINarrationManager>(); }
PopupFlowManager& Singleton::popupFlowManager() { return service<PopupFlowManager>(); }
SIWAManager& Singleton::siwaManager() { return service<SIWAManager>(); }
SocialInterface& Singleton::socialInterface() { return service<SocialInterface>(); }
SubscriptionManager& Singleton::subscriptionManager() { return service<SubscriptionManager>(); }
TrackingManager& Singleton::trackingManager() { return service<TrackingManager>(); }
TutorialManager& Singleton::tutorialManager() { return service<TutorialManager>(); }
VantorMobileWrapper& Singleton::vantorMobile() { return service<VantorMobileWrapper>(); }
// clang-format on

}  // namespace game
