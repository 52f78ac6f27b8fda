#include "services/gs/state/OtherStores.h"

#include "data/DataUtils.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/gs/core/APIError.h"
#include "services/gs/core/Logger.h"

#include <filesystem>

namespace game::gs {
namespace {

using rt::Value;

constexpr Logger LOG = getLogger("com.vantor.gs.store.Store");
const Injectable<SharedObjectStore, Debug> ON_A_DESKTOP{"com.vantor.gs.store.SharedObjectStore"};
const Injectable<FileStoreV1, Debug, SystemServices> OF_OLD{"com.vantor.gs.store.FileStoreV1"};
const Injectable<RemoteStore, Environment, Debug, Connection> ON_THE_WEB{"com.vantor.gs.store.RemoteStore"};

constexpr std::size_t SHORT_KEY_LENGTH = 4;

const rt::Folder& storage() {
    return rt::runtime().storage();
}

std::string withStoreId(std::string_view name, const Value& descriptor) {
    return descriptor["identifier"].toBool() ? sprintf("%s-%s", name, descriptor["identifier"])
                                             : std::string(name);
}

std::string localObjectPath(const Value& descriptor) {
    return withStoreId("objects/com.vantor.gs.persist", descriptor);
}

// A file that cannot be read is moved to "damaged", so that the next write does not replace it.
Value readLocalObject(const std::string& path) {
    try {
        const Value record = rt::parseJson(storage().read(path).value_or("{}"), path);
        if (record.isObject()) return record;
    } catch (const rt::LoadError& error) {
        LOG.error("Unable to read object store: %d: (%s) %s", 0, "Error", error.what());
    }
    (void)storage().rename(path, "damaged/" + path);
    return Value::object();
}

Value readLegacyFile(const std::string& path) {
    try {
        if (const auto bytes = storage().read(path)) return rt::parseJson(rt::uncompress(*bytes, path), path);
    } catch (const rt::LoadError& error) {
        LOG.error("Unable to read %s: %d: (%s) %s", path, 0, "Error", error.what());
    }
    return {};
}

}  // namespace

void DocumentStore::didUpdateStore(const std::string& key, Written) {
    try {
        const std::string place = mapKey(key, Access::Write);
        _document.set(place, getValue(key));
    } catch (const APIError&) {
        forgetLoadedValues();
        throw;
    }
    didChange();
}

void DocumentStore::clearStore(Old old) {
    const std::string former = rt::toJson(std::exchange(_document, Value::object()));
    if (old == Old::KeepAside && storage().write("former/" + rt::md5(former) + ".json", former))
        LOG.error("The former store cannot be kept");
    didChange();
}

// ---- SharedObjectStore ----

void SharedObjectStore::open(const Value& descriptor) {
    _path = localObjectPath(descriptor);
    _document = readLocalObject(_path);
    initStore({}, descriptor);
}

void SharedObjectStore::commit() {
    if (!initialized()) return;
    send(ABOUT_TO_WRITE);
    didChange();
}

void SharedObjectStore::didChange() {
    const std::string json = rt::toJson(_document);
    const std::error_code error = storage().write(_path, json);
    if (!error) return;
    if (_errorsLogged++ < MAX_FLUSH_ERROR_LOG) {
        Value diagnosis = Value::object({{"complexObjects", Value::array()},
                                         {"spaceAvailable", storage().freeSpace()},
                                         {"storagePath", storage().root()},
                                         {"storagePathExists", storage().exists("")},
                                         {"sharedObjectSize", json.size()}});
        for (const auto& [key, value] : _document.members())
            diagnosis.set({"storage", key}, rt::toJson(value).size());
        LOG.error("%s %d %s", diagnosis, SHARED_OBJECT_ERROR_ID, error.message());
    }
    throw APIError("Unable to flush the object store: %s", error.message());
}

// ---- FileStoreV1 ----

void FileStoreV1::open(const Value& descriptor) {
    for (const auto& leaving : {SystemEvent::DEACTIVATE, SystemEvent::SUSPEND, SystemEvent::EXITING})
        on(_system, leaving, [this] {
            if (!std::exchange(_inBackground, true)) commit();
        });
    on(_system, SystemEvent::ACTIVATE, [this] {
        _inBackground = false;
        if (_failing) commit();
    });
    load(descriptor);
    initStore({}, descriptor);
}

void FileStoreV1::load(const Value& descriptor) {
    _base = withStoreId("gs-persist", descriptor);
    if ((_document = readLegacyFile(_base + ".dat")).isObject()) return;
    if ((_document = readLegacyFile(_base + ".bak")).isObject())
        return void(storage().rename(_base + ".bak", _base + ".dat"));

    _document = readLocalObject(localObjectPath(descriptor));
    if (writeFile()) return LOG.error("Unable to migrate object store. Keeping old store");
    storage().remove(localObjectPath(descriptor));
}

void FileStoreV1::didChange() {
    if (_writing) return;
    if (_inBackground) return commit();
    const rt::Milliseconds now = _system.runtimeInMilliseconds();
    if (!_firstUnwritten) _firstUnwritten = now;
    if (now - *_firstUnwritten >= FLUSH_DELAY_MAX)
        return LOG.warn(
            "flush() has been called multiple times and flush delay has been exceed its max time");
    _timer.cancel();
    _timer = afterMs(FLUSH_DELAY, [this] { commit(); });
}

void FileStoreV1::commit() {
    if (!initialized() || std::exchange(_writing, true)) return;
    send(ABOUT_TO_WRITE);
    _writing = false;
    _timer.cancel();
    _firstUnwritten.reset();

    const std::error_code error = writeFile();
    if (error) noteError(error.message());
    const bool wasFailing = std::exchange(_failing, bool(error));
    if (error && !wasFailing)
        LOG.error("Unable to write to store (%s bytes available): %s: (%s) %s", storage().freeSpace(),
                  error.value(), "IOError", error.message());
    if (error || wasFailing) send(error ? STORAGE_FAILURE : STORAGE_AVAILABLE);
}

std::error_code FileStoreV1::writeFile() {
    const std::string current = _base + ".dat", next = _base + ".new";
    std::error_code error = storage().write(next, rt::gzip(rt::toJson(_document)));
    if (!error && storage().exists(current)) {
        checkFreeSpace(std::filesystem::file_size(*storage().resolve(current), error));
        error = storage().rename(current, _base + ".bak");
    }
    return error ? error : storage().rename(next, current);
}

void FileStoreV1::checkFreeSpace(std::uint64_t needed) {
    const std::uint64_t free = storage().freeSpace();
    const bool isLow = free <= needed * LOW_STORAGE_THRESHOLD_MULTIPLIER;
    if (_lowSpace && !isLow && free > *_lowSpace) _lowSpace.reset();
    if (_lowSpace || !isLow) return;
    _lowSpace = free;
    send(STORAGE_LOW);
}

// ---- RemoteStore ----

RemoteStore::RemoteStore(Environment& environment, rt::Ref<Debug> debug, Connection& connection)
    : DocumentStore(std::move(debug)), _environment(environment), _connection(connection),
      _remoteKey(environment.startupInfo()["socialId"]) {
    if (!_remoteKey.toBool()) throw APIError("Missing socialId in API descriptor");
}

void RemoteStore::bootstrap(const Value& response) {
    if (!response["d"].isObject()) throw APIError("The bootstrap brought no store");
    _agentId = response["a"];
    _storeVersion = response["v"];
    _pingPeriod = response["p"].toInt();
    _flushDelay = response["f"].toInt(DEFAULT_FLUSH_DELAY);
    _confirmationDelay = response["c"].toInt(DEFAULT_CONFIRMATION_DELAY);
    _document = _storePersisted = response["d"];
    initStore({}, _environment.startupInfo());
}

std::string RemoteStore::mapKey(const std::string& key, Access access) {
    if (key.find('.') == key.npos) return key;
    const Value table = _document["k"];
    const Value known = table.has(key) ? table[key] : rt::DataUtils::getProperty(table, key);
    if (known.isText()) return known.toString();
    if (access == Access::Read) return key;

    const std::string shortKey = rt::md5(key).substr(0, SHORT_KEY_LENGTH);
    if (std::ranges::count(table.members(), Value(shortKey), &Value::Member::value))
        throw APIError("Duplicate first 4 hex digits for String '%s'", key);
    _document.set({"k", key}, shortKey);
    return shortKey;
}

// Plans to send the changes, in place of a ping or a confirmation that was planned.
void RemoteStore::scheduleFlush(int delay) {
    if (initialized() && !_inFlight && _next < Next::Changes && _document != _storePersisted)
        schedule(Next::Changes, delay);
}

void RemoteStore::schedule(Next next, int delay) {
    _next = next;
    _timer.cancel();
    _timer = afterMs(delay, [this] { sendNext(); });
}

void RemoteStore::sendNext() {
    const Next next = std::exchange(_next, Next::Nothing);
    Value request = Value().set("a", _agentId).set("k", _remoteKey).set("v", _storeVersion);
    if (next == Next::Everything) request.set("d", _document);
    if (next == Next::Changes || next == Next::Ping)
        request.set("d", rt::DataUtils::getDelta(_storePersisted, _document));
    _inFlight = true;
    _connection.post("rsc", request, guarded([this, sent = _document](const RequestResult& result) {
                         onAnswer(result, sent);
                     }));
}

void RemoteStore::onAnswer(const RequestResult& result, Value sent) {
    _inFlight = false;
    if (!result.success) return;
    const Value &version = result.params["v"], &delta = result.params["d"];
    if (version.isNothing()) return schedule(Next::Everything, _confirmationDelay);
    try {
        _storePersisted = rt::DataUtils::applyDelta(std::move(sent), delta.isArray() ? delta : nullptr);
        _document = rt::DataUtils::applyDelta(_document, delta.isArray() ? delta : nullptr);
        forgetLoadedValues();
    } catch (const rt::DataError& error) {
        LOG.error("The store's delta does not apply: %s", error.what());
        return schedule(Next::Everything, _confirmationDelay);
    }
    const bool isNewVersion = std::exchange(_storeVersion, version).toString() != version.toString();
    if (_document != _storePersisted)
        schedule(Next::Changes, _confirmationDelay);
    else if (isNewVersion)
        schedule(Next::Confirmation, _confirmationDelay);
    else if (_pingPeriod > 0)
        schedule(Next::Ping, _pingPeriod);
}

}  // namespace game::gs
