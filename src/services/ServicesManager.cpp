#include "services/ServicesManager.h"

#include <algorithm>

namespace game {
namespace {

std::unordered_map<rt::Name, ServicesManager::Factory>& classes() {
    static std::unordered_map<rt::Name, ServicesManager::Factory> known;
    return known;
}

ServicesManager::Factory findClass(rt::Name name) {
    const auto found = classes().find(name);
    return found == classes().end() ? nullptr : found->second;
}

rt::Name keyOf(std::string_view text) {
    if (text.starts_with('*')) text.remove_prefix(1);
    return rt::Name::of(text);
}

[[noreturn]] void refuseUnknownClass(std::string_view requested) {
    throw ServiceError("Class '" + std::string(requested) + "' not found (or not public)");
}

}  // namespace

rt::Object& ServicesManager::getService(std::string_view key) {
    if (!hasService(key) && !findClass(redirected(keyOf(key)))) refuseUnknownClass(key);
    return obtain(keyOf(key), findClass(keyOf(key)));
}

bool ServicesManager::hasService(std::string_view key) const {
    return _services.contains(redirected(keyOf(key)));
}

void ServicesManager::setConfig(const std::map<std::string, std::string>& definitions) {
    _definitions.clear();
    for (const auto& [requested, built] : definitions)
        _definitions[rt::Name::of(requested)] = rt::Name::of(built);
}

void ServicesManager::resetServices() {
    // Services end one after the other, because the one that is ending may still use the others, or even
    // request a new service.
    while (!_ready.empty()) {
        const auto last = _services.extract(_ready.back());
        _ready.pop_back();
    }
}

void ServicesManager::refuseWrongClass(rt::Name requested) {
    throw ServiceError("Unable to coerce the configured service to type " + std::string(requested));
}

void ServicesManager::registerClass(rt::Name name, Factory factory) {
    classes()[name] = factory;
}

rt::Name ServicesManager::redirected(rt::Name requested) const {
    const auto found = _definitions.find(requested);
    return found == _definitions.end() ? requested : found->second;
}

rt::Object& ServicesManager::obtain(rt::Name requested, Factory factory) {
    const rt::Name key = redirected(requested);
    if (const auto found = _services.find(key); found != _services.end()) return *found->second;

    if (key != requested) factory = findClass(key);
    if (!factory) refuseUnknownClass(requested);
    return build(key, factory);
}

rt::Object& ServicesManager::build(rt::Name key, Factory factory) {
    if (std::ranges::count(_underConstruction, key))
        throw ServiceError(
            "Service '" + std::string(key) +
            "' is needed while it is constructed: ask for collaborators in injectDependencies");

    // Ends the construction when `build` returns or throws. If the service has been stored by then, it is
    // listed as ready, so that resetServices destroys it.
    struct Building {
        ServicesManager& manager;
        rt::Name key;
        ~Building() {
            manager._underConstruction.pop_back();
            if (manager._services.contains(key)) manager._ready.push_back(key);
        }
    };
    _underConstruction.push_back(key);
    const Building building{*this, key};

    const rt::Ref<rt::Object> service = factory(*this);
    _services[key] = service;
    if (auto* injectable = dynamic_cast<IService*>(&*service)) injectable->injectDependencies(*this);
    return *service;
}

}  // namespace game
