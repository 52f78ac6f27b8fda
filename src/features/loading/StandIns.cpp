// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/loading/OnDemandLoaderController.h"
#include "services/ServicesManager.h"

namespace game {

OnDemandLoaderController& Singleton::onDemandLoaderController() {
    return service<OnDemandLoaderController>();
}

}  // namespace game
