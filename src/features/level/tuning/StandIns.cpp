// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/level/tuning/DifficultyTuning.h"
#include "services/ServicesManager.h"

namespace game {

EveryoneHardManager& Singleton::everyoneHardManager() {
    return service<EveryoneHardManager>();
}

}  // namespace game
