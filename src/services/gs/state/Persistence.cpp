#include "services/gs/state/Persistence.h"

namespace game {

PersistenceHandle& PersistenceHandle::operator=(PersistenceHandle other) noexcept {
    std::swap(_registry, other._registry);
    std::swap(_key, other._key);
    return *this;
}

PersistenceHandle::~PersistenceHandle() {
    if (_registry) unregister();
}

bool PersistenceHandle::ok() const {
    return _registry && _registry.get()->isOk(_key);
}

void PersistenceHandle::persist(AbstractStore::Written written) {
    registry("persist").save(_key, std::move(written));
}

void PersistenceHandle::unregister() {
    registry("unregister").unregister(_key);
    _registry = nullptr;
}

Persistence& PersistenceHandle::registry(std::string_view operation) const {
    if (_registry) return *_registry.get();
    throw APIError(std::string(operation) +
                   "(): called on invalid (already unregistered) persistence handle");
}

PersistenceHandle NullPersistence::registerObject(Persistable& source, std::string_view key) {
    return {*this, std::string(key.empty() ? source.defaultKey() : key)};
}

}  // namespace game
