// STAND-IN
#pragma once

namespace game {

// Nothing covers the way from one world to the next.
struct LoadOverlay {
    static inline bool displayMapName = true;  // false: the next overlay leaves the world's name out
};

}  // namespace game
