#include "features/store/platform/FacebookCloudServiceManager.h"

#include "features/promotions/adverts/FacebookAdvertisementManager.h"
#include "features/store/PurchasePopupsFlow.h"
#include "features/store/platform/FulfilledTransactions.h"
#include "features/store/platform/StoreWrapper.h"
#include "services/device/social/Facebook.h"

namespace game {

FacebookCloudServiceManager& Singleton::facebookCloudServiceManager() {
    return service<FacebookCloudServiceManager>();
}

void FacebookCloudServiceManager::injectDependencies(ServicesManager& services) {
    if (_supported) _facebookAdManager = &services.getService<FacebookAdvertisementManager>();
}

void FacebookCloudServiceManager::init() {
    if (!_supported) return;
    Facebook::instance().gamingServices().cloudGames.init();
    _initialized = true;
    StoreWrapper::initStore(_storeProducts, StoreFactory::PLATFORM_FACEBOOK,
                            &Singleton::service<FulfilledTransactions>(),
                            guarded([this](const StoreEvent& paid) {
                                if (_onPurchaseSuccess) _onPurchaseSuccess(paid);
                            }));
    Singleton::purchasePopupsFlow().init();
    _facebookAdManager->init();
}

}  // namespace game
