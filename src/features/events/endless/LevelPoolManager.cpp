#include "features/events/endless/LevelPoolManager.h"

#include "features/events/EventDef.h"
#include "features/events/endless/LevelDynamicTuning.h"
#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"

#include <numeric>

namespace game {

LevelPoolManager& LevelPoolManager::instance() {
    return Singleton::service<LevelPoolManager>();
}

void LevelPoolManager::build() {
    Object::build();
    _mapLevels.resize(std::size_t(Singleton::user().unlockedLevelId()));
    std::iota(_mapLevels.begin(), _mapLevels.end(), 1);

    on(bus(), NotificationType::DTE_LEVEL_START,
       [](const EventLevel& started) { LevelDynamicTuning::onLevelStart(started.event, started.levelId); });
    on(bus(), NotificationType::DTE_LEVEL_WON,
       [](const EventLevel& won) { LevelDynamicTuning::onLevelComplete(won.event, won.levelId); });
}

int LevelPoolManager::generateLevelBasedOfType(const EventDef& event, std::string_view type) {
    if (type == RANDOM_LEVEL) return drawRandomLevel(event);
    if (type == LAST_UNLOCKED_LEVEL) return Singleton::user().unlockedLevelId();
    return type == DTE_LEVEL ? LevelDynamicTuning::instance().getLevelByDTE(event) : 0;
}

int LevelPoolManager::drawRandomLevel(const EventDef& event) {
    std::vector<int> bank = event.eoc ? event.eoc->levelBank : std::vector<int>();
    std::vector<int>& pool = bank.empty() ? _mapLevels : bank;
    std::erase_if(bank, [](int id) { return !BootstrapConfig::getLevelDictionary().find(id); });

    int level = 0;
    if (!pool.empty()) {
        const auto drawn = pool.begin() + rt::runtime().random().below(int(pool.size()));
        level = *drawn;
        pool.erase(drawn);
    }
    UserEventProgressVO::edit(event.id,
                              [&pool](UserEventProgressVO& progress) { progress.levelPool = pool; });
    return level;
}

}  // namespace game
