// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "services/ServicesManager.h"
#include "services/gs/GS.h"

namespace game {

GS& Singleton::gs() {
    return service<GS>();
}

}  // namespace game
