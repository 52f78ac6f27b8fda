// Where on the map a level lies.
#pragma once
#include <optional>

namespace game {
struct EpisodesConfigVO;
}

namespace game::UserUtil {

// The world that holds a level. An id above 9000, an event's, counts as the player's unlocked level.
int getEpisodeNum(int level);

// Among the worlds 1 to `maxEpisodes`. A level that none of them lists counts to the last that begins before
// it.
int getEpisodeForLevel(int maxEpisodes, const EpisodesConfigVO&, int level);

// Whether a level, or else the player's place on the map, is the first of a new world.
bool enteredNewEpisode(std::optional<int> level = {});

}  // namespace game::UserUtil
