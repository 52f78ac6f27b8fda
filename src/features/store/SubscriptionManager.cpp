#include "features/store/SubscriptionManager.h"

#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"

namespace game {

static constexpr std::string_view KEY = "grantedSubscription";

const rt::Value& SubscriptionManager::subscription() {
    return Singleton::gs().recover(KEY);
}

void SubscriptionManager::grant(rt::Value subscription) {
    Singleton::gs().persist(KEY, 0, std::move(subscription));
    Singleton::notificationDispatcher().send(NotificationType::SUBSCRIPTION_STATE_CHANGED);
}

}  // namespace game
