// Where on the map a level lies.
#pragma once
#include <optional>

namespace game::UserUtil {

// The world that holds a level. An id above 9000, an event's, counts as the player's unlocked level.
int getEpisodeNum(int level);

// Whether a level, or else the player's place on the map, is the first of a new world.
bool enteredNewEpisode(std::optional<int> level = {});

}  // namespace game::UserUtil
