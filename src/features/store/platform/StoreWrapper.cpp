#include "features/store/platform/StoreWrapper.h"

#include "features/store/Payments.h"
#include "features/store/platform/StoreFacebook.h"
#include "features/store/platform/StoreFake.h"
#include "features/store/platform/StoreMobile.h"
#include "services/ServicesManager.h"

namespace game {

rt::Ref<IStore> StoreFactory::getStoreImplementation(const std::vector<StoreProduct>& products,
                                                     std::string_view platform,
                                                     IStorePersistence* transactions) {
    if (platform == PLATFORM_ANDROID || platform == PLATFORM_IOS || platform == PLATFORM_AMAZON)
        return rt::make<StoreMobile>(products, transactions);
    if (platform == PLATFORM_FACEBOOK) return rt::make<StoreFacebook>(transactions);
    return rt::make<StoreFake>();
}

void StoreWrapper::initStore(std::vector<StoreProduct> products, std::string_view platform,
                             IStorePersistence* transactions,
                             rt::Function<void(const StoreEvent&)> onPurchaseFulfilled) {
    StoreWrapper& self = Singleton::service<StoreWrapper>();
    self._store = StoreFactory::getStoreImplementation(products, platform, transactions);
    self.on(*self._store, StoreEvent::PURCHASE_FULFILLED, std::move(onPurchaseFulfilled));
    Payments::instance().listenTo(*self._store);
    self._store->init();
}

IStore* StoreWrapper::store() {
    return Singleton::service<StoreWrapper>()._store.get();
}

}  // namespace game
