// STAND-IN
#pragma once
#include <string_view>

namespace game {

// There is no store to be shown round.
struct StoreScreenController {
    static bool isTutorialAvailable(std::string_view /*id*/) { return false; }
};

}  // namespace game
