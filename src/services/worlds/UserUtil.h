// Finds a level's place on the map.
#pragma once

namespace game {
struct EpisodesConfigVO;
}

namespace game::UserUtil {

// The world that contains a level. For an id above 9000, which belongs to an event, it is the world of the
// player's furthest level.
int getEpisodeNum(int level);

// Searches the worlds 1 to `maxEpisodes`. If none of them lists the level, the result is the last world that
// begins before it.
int getEpisodeForLevel(int maxEpisodes, const EpisodesConfigVO&, int level);

bool enteredNewEpisode(int level);  // true for the first level of each world, except for the first world

void standBefore(int level);  // sets both the player's current level and the current place on the map

}  // namespace game::UserUtil
