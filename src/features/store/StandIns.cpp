// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/store/PiggyBankManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/SubscriptionManager.h"
#include "services/ServicesManager.h"

namespace game {

PiggyBankManager& Singleton::piggyBankManager() {
    return service<PiggyBankManager>();
}

PurchaseFlowManager& Singleton::purchaseFlowManager() {
    return service<PurchaseFlowManager>();
}

StoreManager& Singleton::storeManager() {
    return service<StoreManager>();
}

SubscriptionManager& Singleton::subscriptionManager() {
    return service<SubscriptionManager>();
}

}  // namespace game
