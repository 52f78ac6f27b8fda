#include "data/Name.h"

#include "data/Errors.h"

#include <mutex>
#include <string>
#include <unordered_map>

namespace rt {

Name Name::of(std::string_view text) {
    static std::mutex mutex;
    static std::unordered_map<std::uint64_t, std::string> known;

    const std::lock_guard lock(mutex);
    const auto& [hash, kept] = *known.try_emplace(hashOf(text), text).first;
    if (kept != text) broken("two names share a hash", kept);
    return {hash, kept.c_str()};
}

}  // namespace rt
