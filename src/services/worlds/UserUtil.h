// Where on the map a level lies.
#pragma once

namespace game {
struct EpisodesConfigVO;
}

namespace game::UserUtil {

// The world that holds a level. An id above 9000, an event's, counts as the player's unlocked level.
int getEpisodeNum(int level);

// Among the worlds 1 to `maxEpisodes`. A level that none of them lists counts to the last that begins before
// it.
int getEpisodeForLevel(int maxEpisodes, const EpisodesConfigVO&, int level);

bool enteredNewEpisode(int level);  // it is the first of its world, and not of the first world

void standBefore(int level);  // makes it the player's current one, at its own place on the map

}  // namespace game::UserUtil
