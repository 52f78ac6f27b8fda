#pragma once
#include "data/Value.h"
#include "services/ServicesManager.h"

namespace game {

class StoreKitWrapper;

class IGameServicesWrapper : public rt::Object {
public:
    virtual GS* api() = 0;  // null before `init`
    virtual void init(const rt::Value& descriptor, rt::Function<void(bool started)> callback) = 0;
};

// Gives access to the wrappers of the native extensions. Requesting it opens the device services.
class NEXManager : public IService {
public:
    static constexpr rt::Name NAME = "NEXManager";

    static NEXManager& instance() { return Singleton::service<NEXManager>(); }
    void injectDependencies(ServicesManager&) override;

    VantorMobileWrapper& vantorMobile() { return Singleton::vantorMobile(); }
    StoreKitWrapper& storeKit();
    IGameServicesWrapper& gameServices() { return *_gameServices; }
    void setGameServices(rt::Ref<IGameServicesWrapper> wrapper) { _gameServices = std::move(wrapper); }

private:
    rt::Ref<IGameServicesWrapper> _gameServices;
};

}  // namespace game
