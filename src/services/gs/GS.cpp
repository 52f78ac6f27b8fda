#include "services/gs/GS.h"

#include "runtime/Runtime.h"
#include "services/gs/state/FileStore.h"
#include "services/gs/state/StorePersistence.h"

namespace game {

using rt::Value;

void GS::build() {
    EventDispatcher::build();
    _store = rt::make<FileStore>(_debug);
    _persistence = rt::make<DelayedStorePersistence>(_store);
    _handle = _persistence->registerObject(*this);

    on(*_store, STORAGE_LOW, [this] { send(STORAGE_LOW); });
    on(*_store, STORAGE_FAILURE, [this] { send(STORAGE_FAILURE); });
    on(*_store, AbstractStore::DAMAGED, [this] {
        if (!_damage) _damage = StorageDamage::Restored;
        send(STORAGE_DAMAGED);
    });
}

void GS::ending() {
    _store->commit();
}

void GS::init(const Value& descriptor, rt::Function<void(bool)> ready) {
    rt::require(!_store->initialized(), "GS API is already initialized");
    const int version = descriptor["version"].toInt();
    if (version != 1 && version != 2)
        throw rt::LoadError("API descriptor 'version' parameter not specified.");
    if (!descriptor["gameId"].toBool()) throw rt::LoadError("Missing gameId in API descriptor");

    if (descriptor["state0"].isObject()) _state = descriptor["state0"];
    _config = descriptor["config0"];
    _store->open(descriptor);
    if (_damage && recover(defaultKey()).isAbsent()) _damage = StorageDamage::Lost;
    if (descriptor["reset"].toBool()) finishFreshStart();
    afterMs(0, [ready = std::move(ready)] { ready(true); });
}

// The marker goes with the old save, or every start would wipe the new one. That the backend's copy of the
// old state must not come back is remembered in the store.
void GS::finishFreshStart() {
    persist("ignoreOfferedState", 0, true);
    _store->commit();
    rt::runtime().storage().remove(FRESH_START_MARKER);
}

void GS::recover(std::string_view, int, const Value& blob) {
    if (blob["s"].isObject()) _state = blob["s"];
}

void GS::edit(Value::Path path, Value value) {
    _state.set(path, std::move(value));
    _persistence->persist(*this);
}

void GS::saveSoon() {
    _store->commitSoon();
}

void GS::setConfig(Value config) {
    _config = std::move(config);
    send(CONFIG_CHANGE);
}

void GS::setIdentifier(std::string_view name, Value value) {
    persist(IDENTIFIERS, 0, Value(recover(IDENTIFIERS)).set({"i", name}, std::move(value)));
}

const Value& GS::recover(std::string_view key) const {
    return _store->initialized() ? _store->getValue(key)["d"] : _recordsBeforeInit[key];
}

void GS::persist(std::string_view key, int version, Value data) {
    if (!_store->initialized()) {
        _recordsBeforeInit.set(key, std::move(data));
        return;
    }
    const Value entry = Value::object({{"v", version}, {"d", std::move(data)}});
    if (entry != _store->getValue(key)) _store->setValue(key, entry);
}

}  // namespace game
