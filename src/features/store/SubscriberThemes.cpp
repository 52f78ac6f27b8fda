// What the themes need to know of subscriptions.
#include "features/store/SubscriptionManager.h"
#include "services/Singleton.h"
#include "services/config/ThemeManager.h"

namespace game {

bool ThemeManager::isSubscriber() {
    return Singleton::subscriptionManager().isSubscriptionActive();
}

bool ThemeManager::isForSubscribers(std::string_view themeKey) {
    return Singleton::subscriptionManager().isSubscriptionZoneActive(themeKey);
}

}  // namespace game
