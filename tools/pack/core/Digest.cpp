#include "core/Digest.h"

#include <cinttypes>
#include <cstdio>
#include <xxhash.h>

namespace pack {

Digest& Digest::add(std::string_view bytes) {
    const XXH128_hash_t part = XXH3_128bits(bytes.data(), bytes.size());
    const std::uint64_t chain[] = {_high, _low, part.high64, part.low64};
    const XXH128_hash_t whole = XXH3_128bits(chain, sizeof chain);
    _high = whole.high64;
    _low = whole.low64;
    return *this;
}

Digest& Digest::add(double number) {
    return add(std::string_view(reinterpret_cast<const char*>(&number), sizeof number));
}

std::string Digest::hex() const {
    char text[33];
    std::snprintf(text, sizeof text, "%016" PRIx64 "%016" PRIx64, _high, _low);
    return text;
}

}  // namespace pack
