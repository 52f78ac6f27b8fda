// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/social/Friends.h"
#include "features/social/SocialInterface.h"
#include "services/ServicesManager.h"

namespace game {

AvatarsManager& Singleton::avatarsManager() {
    return service<AvatarsManager>();
}

SIWAManager& Singleton::siwaManager() {
    return service<SIWAManager>();
}

SocialInterface& Singleton::socialInterface() {
    return service<SocialInterface>();
}

}  // namespace game
