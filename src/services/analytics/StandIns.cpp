// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "services/ServicesManager.h"
#include "services/analytics/TrackingManager.h"

namespace game {

TrackingManager& Singleton::trackingManager() {
    return service<TrackingManager>();
}

}  // namespace game
