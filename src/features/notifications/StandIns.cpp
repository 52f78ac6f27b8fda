// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/notifications/Notifications.h"
#include "services/ServicesManager.h"

namespace game {

NotificationsManager& Singleton::notificationsManager() {
    return service<NotificationsManager>();
}

}  // namespace game
