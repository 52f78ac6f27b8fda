#include "services/gs/state/AbstractStore.h"

#include "data/Log.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("com.vantor.gs.store.AbstractStore");

constexpr std::string_view RESET_SENTRY = "__resetSentry";
constexpr std::string_view IDENTIFIERS = "__identifiers";
constexpr std::string_view SERVER = "http.url";

Value identifiersOf(const Value& descriptor) {
    Value identifiers = Value::object();
    const auto watch = [&](std::string_view path, const Value& current) {
        if (!current.toString().empty()) identifiers.set(path, current.toString());
    };
    watch(SERVER, descriptor["http"]["url"]);
    if (descriptor["isSimulator"].toBool()) watch("deviceIdentifier", descriptor["deviceIdentifier"]);
    return identifiers;
}

std::string_view hostOf(std::string_view url) {
    if (const std::size_t scheme = url.find("://"); scheme != url.npos) url.remove_prefix(scheme + 3);
    url = url.substr(0, url.find_first_of("/?#"));
    url.remove_prefix(url.rfind('@') + 1);
    return url.substr(0, url.starts_with('[') ? url.find(']') : url.find(':'));
}

bool contains(std::string_view host, std::string_view part) {
    return !part.empty() && host.find(part) != host.npos;
}

// Players keep their progress if our servers move from one of our domains to the other.
bool isAllowedMove(std::string_view from, std::string_view to, const Value& domains) {
    if (from == to) return true;
    if (contains(from, "staging") != contains(to, "staging")) return false;
    const std::string_view current = domains["current"].text(), former = domains["former"].text();
    return (contains(from, former) && contains(to, current)) ||
           (contains(from, current) && contains(to, former));
}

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
    if (descriptor["reset"].toBool() || hasValue(RESET_SENTRY)) {
        clear();
    } else if (isAnotherInstallation(identifiers, descriptor)) {
        clearStore(Old::KeepAside);
        _values.clear();
    }
    // If the descriptor names no server, the saved identifiers stay.
    Value known = getValue(IDENTIFIERS).isObject() ? getValue(IDENTIFIERS) : Value::object();
    for (const auto& [path, current] : identifiers.members()) known.set(path, current);
    if (getValue(IDENTIFIERS) != known) setValue(IDENTIFIERS, known);
    send(INITIALIZED);
}

bool AbstractStore::isAnotherInstallation(const Value& identifiers, const Value& descriptor) {
    for (const auto& [path, stored] : getValue(IDENTIFIERS).members()) {
        const std::string before = stored.toString(), now = identifiers[path].toString();
        if (before.empty() || now.empty() || now == before) continue;
        if (path == SERVER && isAllowedMove(hostOf(before), hostOf(now), descriptor["backendDomains"]))
            continue;
        LOG.error("reset store by identifier change. id:%s (%s != %s). isSimulator: %d", path.c_str(),
                  before.c_str(), now.c_str(), descriptor["isSimulator"].toBool());
        return true;
    }
    return false;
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
