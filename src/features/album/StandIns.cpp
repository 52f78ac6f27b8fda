// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/album/StickerManager.h"
#include "services/ServicesManager.h"

namespace game {

StickerManager& Singleton::stickerManager() {
    return service<StickerManager>();
}

}  // namespace game
