#pragma once
#include "services/gs/core/SystemServices.h"
#include "services/gs/live/Configuration.h"
#include "services/gs/live/FileSystem.h"

#include <set>

namespace game::gs {

class LocalCacheManager;

struct LocalCacheAsset {
    rt::Milliseconds ttl() const;  // the remaining time; negative if the asset has expired
    void del() const;

    std::string key;
    std::shared_ptr<const std::string> object;  // the bytes
    rt::Milliseconds expireAt = 0;
    rt::Weak<LocalCacheManager> cache;
};
using CacheAsset = LocalCacheAsset;

struct CacheEvent {
    static constexpr rt::Message<CacheEvent> ASSET_CACHE_SUCCESS{"gsCacheWriteSuccess"};
    static constexpr rt::Message<CacheEvent> ASSET_CACHE_FAILURE{"gsCacheWriteFailure"};
    static constexpr rt::Message<CacheEvent> ASSET_DELETE_SUCCESS{"gsCacheDeleteSuccess"};
    static constexpr rt::Message<CacheEvent> ASSET_DELETE_FAILURE{"gsCacheDeleteFailure"};
    static constexpr rt::Message<CacheEvent> ASSET_FOUND{"gsCacheReadHit"};
    static constexpr rt::Message<CacheEvent> ASSET_MISSING{"gsCacheReadMiss"};

    std::string key;
    std::optional<CacheAsset> asset;
    std::string error;
};

// Keeps downloaded files for some time, in the space that the configuration's "__gs.cache" allows. The
// results are sent as CacheEvents, sometimes before the call returns. So listen first, and recognise your
// event by its key.
class LocalCacheManager : public rt::EventDispatcher, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.cache.CacheManager";

    LocalCacheManager(SystemServices& system, Configuration& configuration,
                      DeviceOnlyPersistence& persistence, FileSystem& files)
        : _system(system), _configuration(configuration), _persistence(persistence), _files(files) {}

    bool hasAsset(const std::string& key) const;
    void getAsset(const std::string& key);
    void deleteAsset(const std::string& key);
    // If there is no room, this file is refused. To make room for later ones, the files that were read
    // longest ago are deleted.
    void cache(const std::string& key, std::optional<std::string> bytes);

protected:
    void build() override;

private:
    struct Entry {
        static const rt::FieldList& fields();

        rt::Milliseconds expireAt = 0, readAt = 0;
        std::int64_t size = 0;
        std::shared_ptr<const std::string> bytes;  // set if the file was written or read in this run
    };

    std::string_view defaultKey() const override { return "com.vantor.gs.cache.LocalCacheManager"; }
    int persistableVersion() const override { return 1; }
    void recover(std::string_view, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    const rt::Value& settings() const { return _configuration.data()["__gs"]["cache"]; }
    void readSettings();
    bool isFresh(const std::string& key) const;
    std::int64_t usage() const;
    void onWritten(const std::string& key, const FileEvent&);
    void announceHit(const std::string& key);
    CacheAsset assetOf(const std::string& key);
    void evict();

    SystemServices& _system;
    Configuration& _configuration;
    DeviceOnlyPersistence& _persistence;
    FileSystem& _files;
    PersistenceHandle _handle;
    std::map<std::string, Entry> _entries;
    std::set<std::string> _writing, _deleting;
    std::int64_t _highWaterMark = 0, _lowWaterMark = 0;
};
using CacheManager = LocalCacheManager;

}  // namespace game::gs
