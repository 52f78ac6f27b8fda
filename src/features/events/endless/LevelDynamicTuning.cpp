#include "features/events/endless/LevelDynamicTuning.h"

#include "features/events/EventManager.h"
#include "runtime/Runtime.h"
#include "services/config/ConfigsNames.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"

#include <numeric>

namespace game {
namespace {

using Progress = UserEventProgressVO;

rt::Value difficultyLists() {
    return BootstrapConfig::getConfig(ConfigsNames::LEVEL_DIFFICULTY_CONFIG);
}

std::string targetDifficulty(const EventDef& event, const Progress& progress) {
    const rt::Value& tuning = event.dynamicTuning;
    const std::vector<rt::Value>& won = progress.completedDTELevels.levelDifficulty;
    std::vector recent(won.end() - std::clamp(tuning["levelAmountToCheck"].toInt(), 0, int(won.size())),
                       won.end());
    std::erase_if(recent, [](const rt::Value& difficulty) { return !difficulty.toBool(); });

    const int size = event.leaderboard ? event.leaderboard->groupSize : 0;
    const int rank = event.leaderboard && event.leaderboard->user ? event.leaderboard->user->rank : 1;
    for (const rt::Value& tier : tuning["percents"].elements()) {
        if (rank >= tier["percent"].toInt() * double(size) / 100) continue;
        if (recent.empty()) return tuning["startDifficulty"].toString();
        const bool hasMasteredIt = std::ranges::count(recent, tier["difficulty1"]) == std::ssize(recent);
        return tier[hasMasteredIt ? "difficulty2" : "difficulty1"].toString();
    }
    return tuning["defaultDifficulty"].toString();
}

// A quest for one fruit needs levels with that fruit.
std::vector<int> levelsOf(const std::string& difficulty, const EventDef& event) {
    const std::string target = event.collection ? event.collection->questObject["target"].toString() : "";
    const bool needsColor =
        EventTypes::isOneOf(target, {"red", "blue", "yellow", "orange", "green", "purple"});
    const rt::Value lists = difficultyLists();
    std::vector<int> ids;
    for (const rt::Value& entry : lists[difficulty].elements())
        if (!needsColor || entry["colors"].has(target)) ids.push_back(entry["levelId"].toInt());
    return ids;
}

int anyBut(int justWon, std::vector<int> levels) {
    std::erase(levels, justWon);
    return levels.empty() ? 0 : rt::runtime().random().pick(levels);
}

}  // namespace

LevelDynamicTuning& LevelDynamicTuning::instance() {
    return Singleton::service<LevelDynamicTuning>();
}

const std::vector<int>& LevelDynamicTuning::getMapLevels() {
    if (_mapLevels.empty()) {
        _mapLevels.resize(std::size_t(Singleton::user().unlockedLevelId()));
        std::iota(_mapLevels.begin(), _mapLevels.end(), 1);
    }
    return _mapLevels;
}

int LevelDynamicTuning::getLevelByDTE(const EventDef& event) {
    const Progress progress = event.progress();
    if (!progress.wonLastLevel && !progress.losedDTELevels.empty() && progress.losedDTELevels.back() > 0)
        return progress.losedDTELevels.back();

    const std::vector<int>& won = progress.completedDTELevels.levelId;
    const int justWon = won.empty() ? 0 : won.back(), lastLevel = int(getMapLevels().size());
    std::vector<int> suitable = levelsOf(targetDifficulty(event, progress), event);
    int level = 0;
    if (event.dynamicTuning["levelPool"].empty()) {
        std::erase_if(suitable, [lastLevel](int id) { return id > lastLevel; });
        level = anyBut(justWon, suitable);
    } else {
        level = pickFromPool(event, suitable, justWon);
    }
    return level > 0 ? level : std::max(anyBut(justWon, getMapLevels()), 1);
}

int LevelDynamicTuning::pickFromPool(const EventDef& event, const std::vector<int>& suitable, int justWon) {
    const auto [entry, isNew] = _pools.try_emplace(event.id);
    std::vector<int>& pool = entry->second;
    if (isNew)
        for (const rt::Value& id : event.dynamicTuning["levelPool"].elements()) pool.push_back(id.toInt());
    while (const int level = anyBut(justWon, pool)) {
        if (std::ranges::count(suitable, level) > 0) return level;
        pool.erase(std::ranges::find(pool, level));
    }
    return 0;
}

void LevelDynamicTuning::onLevelStart(std::string_view eventId, int levelId) {
    Progress::edit(eventId, [levelId](Progress& progress) {
        progress.wonLastLevel = false;
        if (std::ranges::count(progress.losedDTELevels, levelId) == 0)
            progress.losedDTELevels.push_back(levelId);
        ++progress.levelTries[levelId];
    });
}

void LevelDynamicTuning::onLevelComplete(std::string_view eventId, int levelId) {
    EventManager& events = Singleton::eventManager();
    const EventDef* event = events.getEvent(eventId);
    const rt::Value lists = difficultyLists();
    const auto isIt = [levelId](const rt::Value& entry) { return entry["levelId"].toInt() == levelId; };
    for (const auto& [name, list] : lists.members()) {
        if (!event || std::ranges::none_of(list.elements(), isIt)) continue;
        Progress::edit(eventId, [levelId, difficulty = name](Progress& progress) {
            progress.completedDTELevels.levelDifficulty.emplace_back(difficulty);
            progress.completedDTELevels.levelId.push_back(levelId);
            progress.wonLastLevel = true;
        });
        events.loadEOCLevel(*event, EventManager::Scenes::Load,
                            BootstrapConfig::getLevelDictionary().find(levelId));
    }
}

}  // namespace game
