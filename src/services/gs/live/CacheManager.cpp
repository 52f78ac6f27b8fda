#include "services/gs/live/CacheManager.h"

#include "runtime/clock/TimeSource.h"

namespace game::gs {
namespace {

using rt::Value;

const Injectable<LocalCacheManager, SystemServices, Configuration, DeviceOnly, FileSystem> CLASS{
    "com.vantor.gs.cache.LocalCacheManager"};

constexpr rt::Milliseconds DEFAULT_TIMEOUT = 604'800'000, LONGEST_TIMEOUT = 1000 * DEFAULT_TIMEOUT;
constexpr const char* DISABLED = "FileSystem is currently disabled";

// Escapes unusual characters. If the key consists only of dots, these are escaped, too, because the path
// would otherwise be a folder.
std::string pathOf(const std::string& key) {
    const bool onlyDots = key.find_first_not_of('.') == key.npos;
    const std::string_view marks = onlyDots ? "" : "-_.!~*'()";
    std::string path = key.empty() ? "assets/%" : "assets/";
    for (const unsigned char letter : key) {
        char escaped[4];
        std::snprintf(escaped, sizeof escaped, "%%%02X", letter);
        const bool isPlain =
            letter < 0x80 && (std::isalnum(letter) || marks.find(char(letter)) != marks.npos);
        path += isPlain ? std::string(1, char(letter)) : escaped;
    }
    return path;
}

}  // namespace

rt::Milliseconds LocalCacheAsset::ttl() const {
    return expireAt - rt::now();
}

void LocalCacheAsset::del() const {
    cache.with([this](LocalCacheManager& manager) { manager.deleteAsset(key); });
}

const rt::FieldList& LocalCacheManager::Entry::fields() {
    static const rt::FieldList list{
        {"expireAt", &Entry::expireAt}, {"readAt", &Entry::readAt}, {"size", &Entry::size}};
    return list;
}

void LocalCacheManager::build() {
    EventDispatcher::build();
    _handle = _persistence.registerObject(*this);
    readSettings();
    on(_configuration, rt::CHANGE, [this] { readSettings(); });
}

// Also deletes expired files, and those that the last run has not finished writing or deleting.
void LocalCacheManager::recover(std::string_view, int storedVersion, const Value& blob) {
    if (storedVersion < 1) return;
    _entries = rt::readRecord<decltype(_entries)>(blob["meta"]);
    std::set<std::string> unwanted;
    for (const char* list : {"cw", "cd"})
        for (const Value& key : blob[list].elements()) unwanted.insert(key.toString());
    for (const auto& [key, entry] : _entries)
        if (entry.expireAt <= _system.epochMilliseconds()) unwanted.insert(key);
    for (const std::string& key : unwanted) deleteAsset(key);
}

Value LocalCacheManager::persist(std::string_view) {
    return Value::object({{"meta", rt::writeRecord(_entries)},
                          {"cw", rt::writeRecord(_writing)},
                          {"cd", rt::writeRecord(_deleting)}});
}

void LocalCacheManager::readSettings() {
    if (!_files.enabled()) return;
    if (!settings()["enabled"].toBool()) {
        std::set<std::string> all = _writing;
        all.insert(_deleting.begin(), _deleting.end());
        for (const auto& [key, entry] : _entries) all.insert(key);
        for (const std::string& key : all) deleteAsset(key);
    }
    _highWaterMark = std::min<std::int64_t>(settings()["maxUsage"].toInt64(),
                                            std::llround(0.9 * double(_files.spaceAvailable() + usage())));
    _lowWaterMark = std::llround(0.8 * double(_highWaterMark));
}

bool LocalCacheManager::isFresh(const std::string& key) const {
    const auto found = _entries.find(key);
    return found != _entries.end() && found->second.expireAt >= _system.epochMilliseconds();
}

std::int64_t LocalCacheManager::usage() const {
    std::int64_t total = 0;
    for (const auto& [key, entry] : _entries) total += entry.size;
    return total;
}

bool LocalCacheManager::hasAsset(const std::string& key) const {
    return isFresh(key) && _files.exists(pathOf(key));
}

CacheAsset LocalCacheManager::assetOf(const std::string& key) {
    return {key, _entries.at(key).bytes, _entries.at(key).expireAt, this};
}

void LocalCacheManager::getAsset(const std::string& key) {
    if (!_files.enabled()) return send(CacheEvent::ASSET_MISSING, {.key = key, .error = DISABLED});
    if (isFresh(key) && _entries.at(key).bytes) return announceHit(key);
    if (!hasAsset(key)) {
        if (isFresh(key)) _entries.erase(key);
        return send(CacheEvent::ASSET_MISSING, {key});
    }
    _files.read(pathOf(key), guarded([this, key](const FileEvent& file) {
                    if (!file.error.empty()) deleteAsset(key);
                    if (!_entries.contains(key))
                        return send(CacheEvent::ASSET_MISSING, {.key = key, .error = file.error});
                    _entries.at(key).bytes = std::make_shared<std::string>(file.data);
                    announceHit(key);
                }));
}

void LocalCacheManager::announceHit(const std::string& key) {
    _entries.at(key).readAt = _system.epochMilliseconds();
    _persistence.persist(*this);
    send(CacheEvent::ASSET_FOUND, {key, assetOf(key)});
}

void LocalCacheManager::cache(const std::string& key, std::optional<std::string> bytes) {
    const auto refuse = [&](const char* why) {
        send(CacheEvent::ASSET_CACHE_FAILURE, {.key = key, .error = why});
    };
    if (!bytes) return refuse("Object to be cached is Null");
    if (!_files.enabled()) return refuse(DISABLED);
    if (usage() + std::ssize(*bytes) >= _highWaterMark) {
        refuse("FileSystem does not have enough space");
        return evict();
    }
    _writing.insert(key);
    _persistence.persist(*this);
    _files.write(pathOf(key), std::move(*bytes),
                 guarded([this, key](const FileEvent& file) { onWritten(key, file); }));
}

void LocalCacheManager::onWritten(const std::string& key, const FileEvent& file) {
    _writing.erase(key);
    _persistence.persist(*this);
    if (!file.error.empty()) {
        deleteAsset(key);
        return send(CacheEvent::ASSET_CACHE_FAILURE, {.key = key, .error = file.error});
    }
    const rt::Milliseconds now = _system.epochMilliseconds(), timeout = settings()["timeout"].toInt64();
    _entries[key] = {now + (timeout > 0 ? std::min(timeout, LONGEST_TIMEOUT) : DEFAULT_TIMEOUT), now,
                     file.size, std::make_shared<std::string>(file.data)};
    send(CacheEvent::ASSET_CACHE_SUCCESS, {key, assetOf(key)});
}

void LocalCacheManager::deleteAsset(const std::string& key) {
    if (!_files.enabled()) return send(CacheEvent::ASSET_DELETE_FAILURE, {.key = key, .error = DISABLED});
    _entries.erase(key);
    _deleting.insert(key);
    _files.del(pathOf(key), guarded([this, key](const FileEvent& file) {
                   if (!file.error.empty())
                       return send(CacheEvent::ASSET_DELETE_FAILURE, {.key = key, .error = file.error});
                   _deleting.erase(key);
                   _entries.erase(key);
                   _persistence.persist(*this);
                   send(CacheEvent::ASSET_DELETE_SUCCESS, {key});
               }));
}

void LocalCacheManager::evict() {
    while (!_entries.empty() && usage() > _lowWaterMark) {
        const auto leastRecent =
            std::min_element(_entries.rbegin(), _entries.rend(),
                             [](const auto& a, const auto& b) { return a.second.readAt < b.second.readAt; });
        deleteAsset(std::string(leastRecent->first));
    }
}

}  // namespace game::gs
