#include "features/level/tuning/EveryoneHardManager.h"

#include "board/definitions/LevelDef.h"
#include "features/events/EventManager.h"
#include "features/level/tuning/DTSClient.h"
#include "features/settings/HelpDesk.h"
#include "runtime/clock/TimeSource.h"
#include "services/SessionFlagsVO.h"
#include "services/player/User.h"
#include "services/worlds/EpisodeDef.h"

namespace game {
namespace {

bool isMarkedOnTheMap(const LevelDef& level) {
    const std::string& flow = Singleton::sessionFlags().minimapCurrentFlow;
    const EventDef* event = flow.empty() ? nullptr : Singleton::eventManager().getActiveEventById(flow);
    return event && event->isHardNode(level.numericId);
}

int placeInItsWorld(int level) {
    const EpisodeDef* world = BootstrapConfig::getEpisodeConfig()->find(EpisodeDef::episodeOf(level));
    return world ? level - world->minLevel() + 1 : 0;
}

}  // namespace

EveryoneHardManager& Singleton::everyoneHardManager() {
    return service<EveryoneHardManager>();
}

bool EveryoneHardManager::canApply(const LevelDef& level) const {
    if (isMarkedOnTheMap(level)) return true;
    const Config<EveryoneHardConfigVO> config = EveryoneHardConfigVO::get();
    return config->enabled && config->starting_level <= level.numericId &&
           !std::ranges::count(config->levels_to_exclude, level.numericId) &&
           !std::ranges::count(config->difficulties_to_exclude, level.difficulty) &&
           level.numericId == Singleton::user().unlockedLevelId() && !DtsConfigVO::get()->dtsEnabled;
}

int EveryoneHardManager::getMovesToReduce(const LevelDef* level) const {
    if (const std::optional<EveryoneHardStageVO> stage = getCurrentStage()) {
        if (stage->global_moves_to_reduce > 0) return stage->global_moves_to_reduce;
        const auto byPlace = stage->moves_by_level.find(placeInItsWorld(Singleton::user().unlockedLevelId()));
        if (byPlace != stage->moves_by_level.end() && byPlace->second > 0) return byPlace->second;
    }
    return level && isMarkedOnTheMap(*level) ? std::max(5 - level->difficulty, 1) : 0;
}

std::optional<EveryoneHardStageVO> EveryoneHardManager::getCurrentStage() const {
    const Config<EveryoneHardConfigVO> config = EveryoneHardConfigVO::get();
    if (!config->enabled) return std::nullopt;
    double end = 1000.0 * double(Singleton::user().lastUnlockedWorldTimestamp());
    for (const EveryoneHardStageVO& stage : config->stages) {
        end += stage.duration;
        if (double(rt::now()) < end) return stage;
    }
    return std::nullopt;
}

std::optional<std::string> HelpDesk::stageOfDifficulty() {
    const auto stage = Singleton::everyoneHardManager().getCurrentStage();
    return stage ? std::optional(stage->description) : std::nullopt;
}

}  // namespace game
