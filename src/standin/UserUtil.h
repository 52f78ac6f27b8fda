#pragma once
#include "app/Singleton.h"
#include "levels/EpisodeDef.h"
#include "standin/User.h"

// Worlds by the plain rule of twenty levels each.
namespace game::UserUtil {

inline int getEpisodeNum(int level) {
    return std::max(level - 1, 0) / LEVELS_PER_EPISODE + 1;
}

inline bool enteredNewEpisode() {
    const int level = Singleton::user().currentMapLevel();
    return getEpisodeNum(level) != getEpisodeNum(level - 1);
}

}  // namespace game::UserUtil
