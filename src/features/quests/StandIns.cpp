// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/quests/DailyBonusManager.h"
#include "features/quests/DailyLoginManager.h"
#include "features/quests/GenericQuestManager.h"
#include "services/ServicesManager.h"

namespace game {

DailyBonusManager& Singleton::dailyBonusManager() {
    return service<DailyBonusManager>();
}

GenericQuestManager& Singleton::questManager() {
    return service<GenericQuestManager>();
}

DailyLoginManager& Singleton::dailyLoginManager() {
    return service<DailyLoginManager>();
}

}  // namespace game
