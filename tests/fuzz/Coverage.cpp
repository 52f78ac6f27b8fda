#include "fuzz/Coverage.h"

#include <algorithm>
#include <bit>

namespace {

std::uint8_t timesTaken[fuzz::Coverage::SLOTS];
std::uintptr_t lastBranch;

}  // namespace

// The compiler calls this at every branch of the traced code.
extern "C" [[gnu::no_sanitize("address", "undefined")]] void __sanitizer_cov_trace_pc() {
    const auto branch = reinterpret_cast<std::uintptr_t>(__builtin_return_address(0)) * 0x9e3779b1 >> 16;
    std::uint8_t& count = timesTaken[(branch ^ lastBranch) % fuzz::Coverage::SLOTS];
    count += count < UINT8_MAX;
    lastBranch = branch >> 1;
}

namespace fuzz {

[[gnu::no_sanitize("address", "undefined")]] bool Coverage::growsBy(const std::function<void()>& work) {
    std::ranges::fill(timesTaken, 0);
    lastBranch = 0;
    work();

    bool grown = false;
    std::uint8_t* const seen = _seen.data();
    for (std::size_t way = 0; way < SLOTS; ++way) {
        if (timesTaken[way] == 0) continue;
        const std::uint8_t magnitude = std::bit_floor(timesTaken[way]);
        grown |= !(seen[way] & magnitude);
        seen[way] |= magnitude;
    }
    return grown;
}

long Coverage::ways() const {
    return long(SLOTS) - std::ranges::count(_seen, 0);
}

}  // namespace fuzz
