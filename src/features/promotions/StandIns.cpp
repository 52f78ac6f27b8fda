// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/promotions/CRMManager.h"
#include "features/promotions/CriteriaManager.h"
#include "features/promotions/IronSourceManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "services/ServicesManager.h"

namespace game {

IronSourceManager& Singleton::adVideoManager() {
    return service<IronSourceManager>();
}

CriteriaManager& Singleton::criteriaManager() {
    return service<CriteriaManager>();
}

CRMManager& Singleton::crmManager() {
    return service<CRMManager>();
}

PopupFlowManager& Singleton::popupFlowManager() {
    return service<PopupFlowManager>();
}

}  // namespace game
