#include "data/BitFlag.h"

#include <algorithm>
#include <bit>
#include <charconv>

namespace rt {

static bool isFlag(BitFlag::Flags constant) {
    return std::popcount(constant) <= 1 || constant == BitFlag::MAX_UINT;
}

BitFlag::Flags BitFlag::clean(Flags flags) const {
    if (std::ranges::none_of(_flagClass, isFlag)) return flags;
    Flags accepted = 0;
    for (const Flags constant : _flagClass) {
        if (!isFlag(constant) || (constant & flags) == 0) continue;
        accepted |= constant;
        flags &= ~constant;
    }
    return accepted;
}

std::string BitFlag::toString() const {
    char digits[32];
    return "[BitFlag flags:" + std::string(digits, std::to_chars(digits, std::end(digits), _flags, 2).ptr) +
           "]";
}

}  // namespace rt
