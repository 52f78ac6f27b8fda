// Tells the themes, the hearts and the profile what the player's subscription gives.
#include "features/store/SubscriptionManager.h"
#include "services/Singleton.h"
#include "services/config/ThemeManager.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"

namespace game {

bool ThemeManager::isSubscriber() {
    return Singleton::subscriptionManager().isSubscriptionActive();
}

bool ThemeManager::isForSubscribers(std::string_view themeKey) {
    return Singleton::subscriptionManager().isSubscriptionZoneActive(themeKey);
}

bool User::hasSubscription() {
    return Singleton::subscriptionManager().isSubscriptionActive();
}

std::optional<int> LifeManager::subscriptionPerk(std::string_view name) {
    const int amount = Singleton::subscriptionManager().getSubscriptionData(name)["amount"].toInt();
    return amount > 0 ? std::optional(amount) : std::nullopt;
}

}  // namespace game
