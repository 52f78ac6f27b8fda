#pragma once
#include "data/Value.h"

#include <vector>

namespace pack {

struct Misuse {
    std::string cell;  // "3_0", or "mode" if the level does not fit its mode
    std::string what;  // "holds a spring without a spring_target of its number"
};

// The pieces of a level that do nothing there, such as a spring without a target. `definitions` are those of
// GameObjectConfig.
std::vector<Misuse> findMisusedPieces(const rt::Value& level, const rt::Value& definitions);

}  // namespace pack
