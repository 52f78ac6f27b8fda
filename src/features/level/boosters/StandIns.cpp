// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/level/boosters/Boosters.h"
#include "services/ServicesManager.h"

namespace game {

UnlimitedBoosterManager& Singleton::unlimitedBoosterManager() {
    return service<UnlimitedBoosterManager>();
}

}  // namespace game
