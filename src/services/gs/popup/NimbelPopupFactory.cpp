#include "services/gs/popup/NimbelPopupFactory.h"

#include "runtime/Runtime.h"
#include "runtime/net/Http.h"
#include "services/gs/core/Logger.h"

namespace game::gs {
namespace {

constexpr Logger LOG = getLogger("com.vantor.gs.popup.NimbelPopupFactory");

constexpr rt::Milliseconds LONGEST_DOWNLOAD = 30'000;
constexpr std::int64_t LARGEST_FILE = 8 << 20;
constexpr int EARLIEST_WRITE_MS = 60'000, LATEST_WRITE_MS = 240'000;  // spreads the writes of many files

// The key is the same for http and https.
std::string generateCacheKey(std::string url) {
    for (const std::string_view scheme : {"http://", "https://"})
        for (std::size_t at; (at = url.find(scheme)) != url.npos;) url.erase(at, scheme.size());
    return url;
}

}  // namespace

rt::Ref<PopupFactory> PopupFactory::create(SystemServices& system, CacheManager& cache) {
    return rt::make<NimbelPopupFactory>(system, cache);
}

void NimbelPopupFactory::build() {
    BasePopupFactory::build();
    on(_cache, CacheEvent::ASSET_FOUND, [this](const CacheEvent& answer) { onCacheAnswer(answer); });
    on(_cache, CacheEvent::ASSET_MISSING, [this](const CacheEvent& answer) { onCacheAnswer(answer); });
}

void NimbelPopupFactory::updateFileCache(const Files& files) {
    for (const std::string& url : files) {
        if (statusOf(url).value_or(FileStatus::Error) != FileStatus::Error) continue;
        if (_cache.hasAsset(generateCacheKey(url))) {
            _fileStatus[url] = FileStatus::Cached;
        } else {
            _fileStatus[url] = FileStatus::Loading;
            download(url);
        }
    }
}

void NimbelPopupFactory::download(const std::string& url) {
    rt::HttpTransfer& transfer = request({.url = url, .timeout = LONGEST_DOWNLOAD});
    transfer.onProgress([this, url, running = rt::Held(transfer)](const rt::HttpProgress& progress) {
        if (progress.received <= LARGEST_FILE) return;
        running.cancel();
        fail(url, "fetching", "it is too large");
    });
    transfer.then([this, url](const rt::HttpResponse& response) {
        if (!response.ok())
            return fail(url, "fetching", "status " + std::to_string(response.status) + " " + response.error);
        const rt::SharedBytes bytes(response.body);
        afterMs(_system.randomInt(EARLIEST_WRITE_MS, LATEST_WRITE_MS),
                [this, url, bytes] { _cache.cache(generateCacheKey(url), std::string(bytes.view())); });
        decode(url, bytes);
    });
}

void NimbelPopupFactory::loadFiles(const Files& files) {
    for (const std::string& url : files) {
        if (statusOf(url) != FileStatus::Cached) continue;
        const std::string key = generateCacheKey(url);
        Files& waiting = _reading[key];
        if (std::ranges::count(waiting, url)) continue;
        waiting.push_back(url);
        if (waiting.size() == 1) _cache.getAsset(key);
    }
}

void NimbelPopupFactory::onCacheAnswer(const CacheEvent& answer) {
    const auto reading = _reading.extract(answer.key);
    if (reading.empty()) return;
    for (const std::string& url : reading.mapped()) takeCopy(url, answer);
}

void NimbelPopupFactory::takeCopy(const std::string& url, const CacheEvent& answer) {
    if (answer.asset && answer.asset->object) return decode(url, *answer.asset->object);
    if (answer.asset) return fail(url, "loading", "its copy on the device is empty");
    _fileStatus[url] = FileStatus::Loading;
    download(url);
}

// Files are decoded on a thread, one after the other. On the game's thread a clip would delay several frames,
// and so would many threads at once.
void NimbelPopupFactory::decode(const std::string& url, rt::SharedBytes bytes) {
    _fileStatus[url] = FileStatus::Loading;
    _toDecode.emplace_back(url, std::move(bytes));
    if (_toDecode.size() == 1) decodeNext();
}

void NimbelPopupFactory::decodeNext() {
    if (_toDecode.empty()) return;
    _decoding = std::async(std::launch::async, [file = _toDecode.front()] {
        return decodeClip(std::string(file.second.view()), file.first);
    });
    awaitDecoding();
}

// Checks on each turn whether the thread has finished. With a virtual clock, the game waits for the thread,
// because threads do not run on that clock.
void NimbelPopupFactory::awaitDecoding() {
    afterMs(0, [this] {
        const bool isDecoded = _decoding.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        if (!isDecoded && !rt::runtime().time().isVirtual()) return awaitDecoding();
        const std::string url = _toDecode.front().first;
        _toDecode.pop_front();
        std::future<DecodedClip> decoded = std::move(_decoding);
        decodeNext();
        keep(url, std::move(decoded));
    });
}

void NimbelPopupFactory::keep(const std::string& url, std::future<DecodedClip> decoded) {
    try {
        Clip clip = clipOf(decoded.get());
        if (isClipFile(url) && !clip.moves()) throw rt::LoadError("it is no clip");
        _filesCache.insert_or_assign(url, std::move(clip));
    } catch (const rt::LoadError& error) {
        const std::string key = generateCacheKey(url);
        if (_cache.hasAsset(key)) _cache.deleteAsset(key);
        return fail(url, "loading", error.what());
    }
    _fileStatus[url] = FileStatus::Loaded;
    send(PopupEvent::ASSET_LOADED, {rt::Value::object({{"asset", url}})});
}

void NimbelPopupFactory::fail(const std::string& url, const char* doing, const std::string& reason) {
    LOG.info("Error while %s %s: %s", doing, url, reason);
    _fileStatus[url] = FileStatus::Error;
    send(PopupEvent::ASSET_LOAD_FAILED, {rt::Value::object({{"asset", url}})});
}

}  // namespace game::gs
