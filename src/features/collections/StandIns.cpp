// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "services/ServicesManager.h"

namespace game {

CollectibleManager& Singleton::collectibleManager() {
    return service<CollectibleManager>();
}

MysteryBoxLoaderController& Singleton::mysteryBoxLoaderController() {
    return service<MysteryBoxLoaderController>();
}

}  // namespace game
