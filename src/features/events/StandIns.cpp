// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "services/ServicesManager.h"

namespace game {

EventManager& Singleton::eventManager() {
    return service<EventManager>();
}

EventRewardManager& Singleton::eventRewardManager() {
    return service<EventRewardManager>();
}

}  // namespace game
