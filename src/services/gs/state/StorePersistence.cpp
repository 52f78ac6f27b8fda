#include "services/gs/state/StorePersistence.h"

#include "data/Log.h"

namespace game {

using rt::Value;

static constexpr rt::Logger LOG = rt::getLogger("Persistence");

void StorePersistence::build() {
    Persistence::build();
    once(*_store, AbstractStore::INITIALIZED, [this] {
        for (const std::string& key : keys())
            if (_registry.contains(key)) recover(key);
    });
}

PersistenceHandle StorePersistence::registerObject(Persistable& source, std::string_view key) {
    const std::string name(key.empty() ? source.defaultKey() : key);
    if (!_registry.emplace(name, Registration{&source}).second)
        throw APIError("key " + name + " is already registered");
    if (_store->initialized()) recover(name);
    return {*this, name};
}

void StorePersistence::persistAll() {
    for (const std::string& key : keys()) persist(key);
}

void StorePersistence::recover(const std::string& key) {
    Registration& registration = _registry.at(key);
    const Value entry = _store->getValue(key);
    const bool isSound = entry["v"].isNumber() && entry.has("d");
    try {
        if (isSound) registration.source->recover(key, entry["v"].toInt(), entry["d"]);
        if (!isSound || entry["v"].toInt() != registration.source->persistableVersion()) persist(key);
    } catch (const std::exception& error) {
        LOG.error("recover(): k=%s v=%s e=%s", key.c_str(), entry["v"].toString().c_str(), error.what());
        registration.ok = false;
    }
}

void StorePersistence::save(const std::string& key, AbstractStore::Written written) {
    const auto found = _registry.find(key);
    if (found == _registry.end() || found->second.saving) return;
    if (!_store->initialized()) return written ? written(false) : void();

    Registration& registration = found->second;
    Value entry = Value::object({{"v", registration.source->persistableVersion()}});
    try {
        registration.saving = true;
        entry.set("d", registration.source->persist(key));
        registration.saving = false;
    } catch (const std::exception& error) {
        return onSaveFailed(key, error, written);
    }
    try {
        if (written || entry != _store->getValue(key)) _store->setValue(key, std::move(entry), written);
    } catch (const APIError& error) {
        onSaveFailed(key, error, written);
    }
}

// The error goes to the log, which is itself saved by this class. If `key` is the log's own, the new entry
// would cause another save, which would fail and be logged again, without end. To prevent this, `saving` is
// set: no save of `key` can start meanwhile.
void StorePersistence::onSaveFailed(const std::string& key, const std::exception& error,
                                    const AbstractStore::Written& written) {
    Registration& registration = _registry.at(key);
    registration.saving = true;
    LOG.error("persist(): k=%s e=%s", key.c_str(), error.what());
    registration.saving = registration.ok = false;
    send(ERROR, error.what());
    if (written) written(false);
}

std::string StorePersistence::registeredKey(std::string_view key) const {
    if (!_registry.contains(key)) throw APIError("key " + std::string(key) + " is not registered");
    return std::string(key);
}

std::vector<std::string> StorePersistence::keys() const {
    std::vector<std::string> all;
    for (const auto& [key, registration] : _registry) all.push_back(key);
    return all;
}

void DelayedStorePersistence::build() {
    StorePersistence::build();
    on(store(), AbstractStore::ABOUT_TO_WRITE, [this] { savePending(); });
}

void DelayedStorePersistence::persist(std::string_view key) {
    const std::string name = registeredKey(key);
    if (!store().initialized() || isBeingSaved(name)) return;
    if (_pending.empty()) afterMs(0, [this] { savePending(); });
    _pending.insert(name);
}

// While the game is in the background, the first save starts a write at once. Before the write, the store
// sends ABOUT_TO_WRITE, which calls this function again. This inner call finds the other keys still in
// `_pending` and saves them, so that one write includes them all.
void DelayedStorePersistence::savePending() {
    while (!_pending.empty()) save(_pending.extract(_pending.begin()).value(), {});
}

}  // namespace game
