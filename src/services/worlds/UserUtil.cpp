#include "services/worlds/UserUtil.h"

#include "services/config/BootstrapConfig.h"
#include "services/player/User.h"
#include "services/worlds/EpisodeDef.h"

namespace game::UserUtil {

static constexpr int LAST_MAP_LEVEL_ID = 9000;

int getEpisodeNum(int level) {
    if (level > LAST_MAP_LEVEL_ID) level = Singleton::user().unlockedLevelId();
    const auto config = BootstrapConfig::getEpisodeConfig();
    int nearest = 1;
    for (const auto& [number, episode] : config->episodes) {
        if (episode.levelMap.contains(level)) return number;
        if (number < level) nearest = std::max(nearest, number);
    }
    return nearest;
}

bool enteredNewEpisode(std::optional<int> level) {
    const int entered = level ? *level : Singleton::user().currentMapLevel();
    return getEpisodeNum(entered) != (entered > 1 ? getEpisodeNum(entered - 1) : 1);
}

}  // namespace game::UserUtil
