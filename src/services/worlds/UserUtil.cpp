#include "services/worlds/UserUtil.h"

#include "services/GameConfig.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/User.h"
#include "services/worlds/EpisodeDef.h"

namespace game::UserUtil {

static constexpr int LAST_MAP_LEVEL_ID = 9000;

int getEpisodeNum(int level) {
    if (level > LAST_MAP_LEVEL_ID) level = Singleton::user().unlockedLevelId();
    return getEpisodeForLevel(Singleton::gameConfig().maxEpisodes(), *BootstrapConfig::getEpisodeConfig(),
                              level);
}

int getEpisodeForLevel(int maxEpisodes, const EpisodesConfigVO& config, int level) {
    int nearest = 1;
    for (const auto& [number, episode] : config.episodes) {
        if (number < 1 || number > maxEpisodes || episode.levelMap.empty()) continue;
        if (episode.levelMap.contains(level)) return number;
        if (episode.minLevel() < level) nearest = number;
    }
    return nearest;
}

bool enteredNewEpisode(int level) {
    return getEpisodeNum(level) != (level > 1 ? getEpisodeNum(level - 1) : 1);
}

void standBefore(int level) {
    Singleton::user().setCurrentLevelId(level);
    Singleton::user().setCurrentMapLevel(level);
}

}  // namespace game::UserUtil
