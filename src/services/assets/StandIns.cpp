// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "services/ServicesManager.h"
#include "services/assets/DLCManager.h"

namespace game {

DLCManager& Singleton::dlcManager() {
    return service<DLCManager>();
}

}  // namespace game
