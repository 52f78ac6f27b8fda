#pragma once
#include "services/gs/popup/BasePopupFactory.h"

#include <future>

namespace game::gs {

// Fetches the files from the web and keeps them on the device.
class NimbelPopupFactory : public BasePopupFactory {
public:
    NimbelPopupFactory(SystemServices& system, CacheManager& cache)
        : BasePopupFactory(system), _cache(cache) {}

    void updateFileCache(const Files&) override;

private:
    void build() override;
    void loadFiles(const Files&) override;
    void download(const std::string& url);
    void onCacheAnswer(const CacheEvent&);
    void takeCopy(const std::string& url, const CacheEvent&);
    void decode(const std::string& url, const std::string& bytes);
    void awaitDecoding();
    void keep(const std::string& url, std::future<DecodedClip>);
    void fail(const std::string& url, const char* doing, const std::string& reason);

    CacheManager& _cache;
    std::map<std::string, Files> _reading;  // by cache keys
    std::map<std::string, std::future<DecodedClip>> _decoding;  // by addresses
};

}  // namespace game::gs
