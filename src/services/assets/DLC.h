// STAND-IN
#pragma once
#include <string>
#include <vector>

namespace game::DLC {

// The downloaded files of a folder of the package. Everything comes with the game, so there are none.
inline std::vector<std::string> getDirectoryListing(std::string_view /*folder*/) {
    return {};
}

}  // namespace game::DLC
