// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/heist/HeistManager.h"
#include "services/ServicesManager.h"

namespace game {

HeistManager& Singleton::heistManager() {
    return service<HeistManager>();
}

}  // namespace game
