// How services come and go
//
// A service is built when it is first requested, and is kept until the game shuts down. After its
// constructor, its injectDependencies runs and requests the services that it needs. If A and B request each
// other there, and A is built first, then B gets A before A's injectDependencies has finished.
//
// "ServicesConfig" may replace a requested class by another, so services are identified by name:
//
//     class LifeManager : public IService {
//     public:
//         static constexpr rt::Name NAME = "LifeManager";
//         void injectDependencies(ServicesManager&) override;  // fetch collaborators, start listening
//
// Services are destroyed in the reverse of the order in which they became ready, so each outlives those that
// requested it during their setup.
#pragma once
#include "data/Name.h"
#include "runtime/core/Object.h"
#include "services/Singleton.h"

#include <map>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

namespace game {

// Any rt::Object can be a service. This base is for services that need other services.
class IService : public rt::Object {
public:
    virtual void injectDependencies(ServicesManager&) {}
};

struct ServiceError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class ServicesManager {
public:
    using Factory = rt::Ref<rt::Object> (*)(ServicesManager&);

    ServicesManager() = default;
    ServicesManager(const ServicesManager&) = delete;
    ~ServicesManager() { resetServices(); }

    // `Needs` are the services that T's constructor takes, by reference.
    template <class T, class... Needs> T& getService() {
        return checked<T>(obtain(T::NAME, &construct<T, Needs...>));
    }
    rt::Object& getService(std::string_view key);  // name of a registered ServiceClass or an existing service

    template <class T> bool hasService() const { return hasService(T::NAME); }
    bool hasService(std::string_view key) const;

    // Maps a requested name to the name of the ServiceClass to build in its place. Existing services stay.
    void setConfig(const std::map<std::string, std::string>& definitions);
    void resetServices();

private:
    template <class T, class... Needs> friend struct ServiceClass;

    template <class T, class... Needs> static rt::Ref<rt::Object> construct(ServicesManager& services) {
        return rt::make<T>(services.getService<Needs>()...);
    }
    template <class T> static T& checked(rt::Object& service) {
        T* typed = dynamic_cast<T*>(&service);
        if (!typed) refuseWrongClass(T::NAME);
        return *typed;
    }
    [[noreturn]] static void refuseWrongClass(rt::Name requested);
    static void registerClass(rt::Name, Factory);

    rt::Name redirected(rt::Name) const;
    rt::Object& obtain(rt::Name requested, Factory);
    rt::Object& build(rt::Name key, Factory);

    std::unordered_map<rt::Name, rt::Name> _definitions;
    std::unordered_map<rt::Name, rt::Ref<rt::Object>> _services;
    std::vector<rt::Name> _ready;
    std::vector<rt::Name> _underConstruction;
};

template <class T> T& Singleton::service() {
    return servicesManager().getService<T>();
}

// Define one next to a class, so that "ServicesConfig" can choose the class by its NAME:
// `const ServiceClass<QuestManagerV2> registered;`
template <class T, class... Needs> struct ServiceClass {
    ServiceClass() { ServicesManager::registerClass(T::NAME, &ServicesManager::construct<T, Needs...>); }
};

}  // namespace game
