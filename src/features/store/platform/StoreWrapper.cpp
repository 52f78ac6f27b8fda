#include "features/store/platform/StoreWrapper.h"

#include "features/store/platform/PlatformStores.h"
#include "services/ServicesManager.h"

namespace game {

rt::Ref<IStore> StoreFactory::getStoreImplementation(const std::vector<StoreProduct>& products,
                                                     std::string_view platform,
                                                     IStorePersistence* transactions) {
    if (platform == PLATFORM_ANDROID || platform == PLATFORM_IOS || platform == PLATFORM_AMAZON)
        return rt::make<MobileStore>(products, transactions);
    if (platform == PLATFORM_FACEBOOK) return rt::make<WebStore>(products);
    return rt::make<FakeStore>(products);
}

void StoreWrapper::initStore(std::vector<StoreProduct> products, std::string_view platform,
                             IStorePersistence* transactions,
                             rt::Function<void(const StoreEvent&)> onPurchaseFulfilled) {
    StoreWrapper& self = Singleton::service<StoreWrapper>();
    self._store = StoreFactory::getStoreImplementation(products, platform, transactions);
    self.on(*self._store, StoreEvent::PURCHASE_FULFILLED, std::move(onPurchaseFulfilled));
    self._store->init();
}

IStore* StoreWrapper::store() {
    return Singleton::service<StoreWrapper>()._store.get();
}

}  // namespace game
