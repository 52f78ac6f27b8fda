#pragma once
#include "data/SharedBytes.h"
#include "services/gs/popup/BasePopupFactory.h"

#include <deque>
#include <future>

namespace game::gs {

// Downloads the files of campaigns and keeps them on the device.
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
    void decode(const std::string& url, rt::SharedBytes);
    void decodeNext();
    void awaitDecoding();
    void keep(const std::string& url, std::future<DecodedClip>);
    void fail(const std::string& url, const char* doing, const std::string& reason);

    CacheManager& _cache;
    std::map<std::string, Files> _reading;                          // cache key -> addresses
    std::deque<std::pair<std::string, rt::SharedBytes>> _toDecode;  // address and bytes
    std::future<DecodedClip> _decoding;                             // the first file in `_toDecode`
};

}  // namespace game::gs
