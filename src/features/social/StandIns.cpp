// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/social/Friends.h"
#include "services/ServicesManager.h"

namespace game {

AvatarsManager& Singleton::avatarsManager() {
    return service<AvatarsManager>();
}

}  // namespace game
