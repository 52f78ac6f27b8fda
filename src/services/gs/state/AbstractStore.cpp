#include "services/gs/state/AbstractStore.h"

#include "data/Log.h"
#include "services/gs/state/Installation.h"

namespace game {
namespace {

using rt::Value;
using namespace Installation;

constexpr rt::Logger LOG = rt::getLogger("com.vantor.gs.store.AbstractStore");

constexpr std::string_view RESET_SENTRY = "__resetSentry";

}  // namespace

void AbstractStore::initStore(Values values, const Value& descriptor) {
    rt::require(!_initialized, "Can't initStore() twice");
    _values = std::move(values);
    _initialized = true;
    if (_debug) {
        checkDebugReset();
        on(*_debug, Debug::CHANGE, [this] { checkDebugReset(); });
    }

    const Value identifiers = identifiersOf(descriptor);
    const bool isAnother = isAnotherInstallation(identifiers, descriptor);
    if (descriptor["reset"].toBool() || hasValue(RESET_SENTRY)) clear();
    if (isAnother) {
        _values.clear();
        clearStore(Old::KeepAside);
    }
    // If the descriptor names no server, the saved identifiers stay.
    Value known = getValue(IDENTIFIERS).isObject() ? getValue(IDENTIFIERS) : Value::object();
    for (const auto& [path, current] : identifiers.members()) known.set(path, current);
    if (getValue(IDENTIFIERS) != known) setValue(IDENTIFIERS, known);
    send(INITIALIZED);
}

bool AbstractStore::isAnotherInstallation(const Value& identifiers, const Value& descriptor) {
    const Value saved = getValue(IDENTIFIERS);
    const std::string path = differenceOf(saved, descriptor);
    if (path.empty()) return false;
    LOG.error("reset store by identifier change. id:%s (%s != %s). isSimulator: %d", path.c_str(),
              saved[path].toString().c_str(), identifiers[path].toString().c_str(),
              descriptor["isSimulator"].toBool());
    return true;
}

const Value& AbstractStore::getValue(std::string_view key) {
    static const Value ABSENT{};
    if (!_initialized) return ABSENT;
    if (const auto known = _values.find(key); known != _values.end()) return known->second;
    const std::string name(key);
    return _values[name] = loadValue(name);
}

void AbstractStore::setValue(std::string_view key, Value value, Written written) {
    rt::require(_initialized, "The store was written before it was initialized");
    const std::string name(key);
    _values[name] = std::move(value);
    didUpdateStore(name, std::move(written));
}

void AbstractStore::clear() {
    clearStore(Old::Delete);
    LOG.debug("Clearing Store Object In Ram");
    _values.clear();
}

void AbstractStore::checkDebugReset() {
    if (!_debug->getDebug(DebugFlags::NVM_RESET).toBool()) return;
    LOG.error("NVM_RESET has been requested through debug value, Clearing Data.  "
              "This should only happen in development");
    setValue(RESET_SENTRY, true);
    _debug->setDebug(DebugFlags::NVM_RESET, {});
}

}  // namespace game
