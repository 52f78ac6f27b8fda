#pragma once
#include "data/Value.h"

#include <cstdint>

namespace test {

// A level that no designer would make: any size, any piece of the game in any place, with sensible data or
// nonsense. The same seed gives the same level for as long as the game has the same pieces.
rt::Value randomLevel(std::uint64_t seed);

}  // namespace test
