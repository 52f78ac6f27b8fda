#include "core/Cache.h"

#include "data/Errors.h"

#include <chrono>

namespace pack {
namespace {

constexpr std::chrono::days KEPT_FOR{30};

}  // namespace

fs::path Cache::usersFolder() {
    const char* cache = std::getenv("XDG_CACHE_HOME");
    if (cache && *cache) return fs::path(cache) / "hollowmere/pack";
    const char* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / ".cache/hollowmere/pack";
}

std::string Cache::get(const Digest& digest, const std::function<std::string()>& render) const {
    const fs::path path = _folder / digest.hex();
    const std::size_t checksumSize = digest.hex().size();
    if (auto entry = readFile(path); entry && entry->size() >= checksumSize) {
        std::string bytes = entry->substr(checksumSize);
        std::error_code ignored;
        fs::last_write_time(path, fs::file_time_type::clock::now(), ignored);
        if (entry->starts_with(Digest(bytes).hex())) return bytes;
    }
    std::string bytes = render();
    try {
        replaceFile(path, Digest(bytes).hex() + bytes);
    } catch (const rt::LoadError&) {
        // The next run renders it again.
    }
    return bytes;
}

void Cache::forgetUnused() const {
    const auto oldest = fs::file_time_type::clock::now() - KEPT_FOR;
    std::error_code ignored;
    for (const auto& entry : fs::directory_iterator(_folder, ignored)) {
        const bool ours = entry.path().filename().string().size() == Digest().hex().size();
        if (ours && entry.last_write_time(ignored) < oldest) fs::remove(entry, ignored);
    }
}

}  // namespace pack
