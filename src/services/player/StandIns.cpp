// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "services/ServicesManager.h"
#include "services/player/PlaySessionManager.h"

namespace game {

PlaySessionManager& Singleton::playSessionManager() {
    return service<PlaySessionManager>();
}

}  // namespace game
