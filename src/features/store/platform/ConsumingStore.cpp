#include "features/store/platform/ConsumingStore.h"

#include "services/Singleton.h"

namespace game {

static constexpr int RETRY_MS = 30'000;

bool ConsumingStore::isGranted(const rt::Value& product) const {
    const std::string id = IStorePersistence::idOf(product);
    return _consumed.contains(id) || (_storePersistable && _storePersistable->exists(id));
}

void ConsumingStore::onPaid(const rt::Value& product) {
    Singleton::inited() ? fulfil(product) : hold(product);
}

void ConsumingStore::hold(const rt::Value& product) {
    if (isGranted(product)) return fulfil(product);
    if (!std::ranges::count(_pendingPurchases, IStorePersistence::idOf(product), IStorePersistence::idOf))
        _pendingPurchases.push_back(product);
}

void ConsumingStore::executePendingPurchases() {
    for (const rt::Value& product : std::exchange(_pendingPurchases, {})) fulfil(product);
}

void ConsumingStore::fulfil(const rt::Value& product) {
    if (!isGranted(product)) dispatchEventWith(StoreEvent::PURCHASE_FULFILLED, product);
    const std::string id = IStorePersistence::idOf(product);
    if (!_storePersistable || !_storePersistable->exists(id) || !_unconsumed.emplace(id, product).second)
        return;
    _storePersistable->whenWritten(guarded([this, id] { consumeInForeground(id); }));
}

void ConsumingStore::consumeInForeground(const std::string& id) {
    Singleton::executeInForeground(guarded([this, id] {
        if (!_unconsumed.contains(id)) return;
        afterMs(RETRY_MS, [this, id] { consumeInForeground(id); });
        consume(rt::Value(_unconsumed.at(id)));
    }));
}

void ConsumingStore::onConsumed(const rt::Value& product) {
    const std::string id = IStorePersistence::idOf(product);
    _unconsumed.erase(id);
    _consumed.insert(id);
    if (_storePersistable) _storePersistable->remove(id);
}

}  // namespace game
