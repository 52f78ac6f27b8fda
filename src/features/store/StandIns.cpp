// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/store/PiggyBankManager.h"
#include "features/store/PurchasePopupsFlow.h"
#include "features/store/SubscriptionManager.h"
#include "services/ServicesManager.h"

namespace game {

PiggyBankManager& Singleton::piggyBankManager() {
    return service<PiggyBankManager>();
}

PurchasePopupsFlow& Singleton::purchasePopupsFlow() {
    return service<PurchasePopupsFlow>();
}

SubscriptionManager& Singleton::subscriptionManager() {
    return service<SubscriptionManager>();
}

}  // namespace game
