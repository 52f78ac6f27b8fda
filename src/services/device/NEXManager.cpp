#include "services/device/NEXManager.h"

#include "services/device/VantorMobileWrapper.h"
#include "services/device/billing/StoreKitWrapper.h"
#include "services/gs/GS.h"

namespace game {
namespace {

class GameServicesWrapper : public IGameServicesWrapper {
public:
    GS* api() override { return _initialised ? &Singleton::gs() : nullptr; }
    void init(const rt::Value& descriptor, rt::Function<void(bool)> callback) override {
        _initialised = true;
        Singleton::gs().init(descriptor, std::move(callback));
    }

private:
    bool _initialised = false;
};

}  // namespace

VantorMobileWrapper& Singleton::vantorMobile() {
    return service<VantorMobileWrapper>();
}

void NEXManager::injectDependencies(ServicesManager&) {
    vantorMobile().init();
    _gameServices = rt::make<GameServicesWrapper>();
    storeKit();
}

StoreKitWrapper& NEXManager::storeKit() {
    return Singleton::service<StoreKitWrapper>();
}

}  // namespace game
