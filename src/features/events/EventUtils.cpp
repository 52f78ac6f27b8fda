#include "features/events/EventUtils.h"

#include "data/StringUtil.h"
#include "features/events/EventManager.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"

namespace game {
namespace {

bool isPlayedFor(const EventDef* event, const LevelDef& level) {
    if (!event) return false;
    const auto isItsOwn = [&level](const EventDef& one) {
        return one.id == Singleton::sessionFlags().minimapCurrentFlow || one.id == level.source;
    };
    return isItsOwn(*event) || std::ranges::any_of(event->subEvents(), isItsOwn);
}

}  // namespace

bool EventUtils::isLevelIdValid(int levelId, int unlockedLevelId) const {
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(levelId);
    return level && isLevelDefValid(*level, unlockedLevelId);
}

bool EventUtils::isLevelDefValid(const LevelDef& level, int unlockedLevelId) const {
    return std::ranges::any_of(_event.levelsValidation, [&](const std::string& rule) {
        return accepts(rule, level, unlockedLevelId);
    });
}

bool EventUtils::accepts(std::string_view rule, const LevelDef& level, int unlockedLevelId) const {
    const std::vector<std::string_view> words = rt::StringUtil::split(rule, ':');
    const std::string_view name = words.empty() ? "" : words[0], argument = words.size() > 1 ? words[1] : "0";
    const bool isOnTheMap =
        level.numericId <= Singleton::gameConfig().maxEpisodes() * EventDef::LEVELS_IN_A_WORLD;
    const int levelsBehind = unlockedLevelId - level.numericId;

    if (name == NEW) return levelsBehind <= 0 && isOnTheMap && !_event.progress().oldLevelPlayed;
    if (name == LAST) return levelsBehind <= rt::Value(argument).toInt();
    if (name == EOC) return Singleton::user().isUserAtEOC() && levelsBehind <= rt::Value(argument).toInt();
    if (name == MAIN_MAP) return isOnTheMap;
    if (name == EVENT_TYPE) return isPlayedFor(Singleton::eventManager().getActiveEvent(argument), level);
    return true;
}

}  // namespace game
