#pragma once
#include "features/notifications/LocalNotificationsManager.h"

namespace game {

class FacebookCloudServiceManager;

// Schedules reminders when the game runs on the social network's own servers, as one of its "cloud games".
// Reminders cannot be cancelled there.
class LocalNotificationsFacebookManager : public LocalNotificationsManager {
public:
    LocalNotificationsFacebookManager(FacebookCloudServiceManager& cloud,
                                      Config<LocalNotificationConfigVO> config,
                                      rt::EventDispatcher& notificationDispatcher)
        : LocalNotificationsManager(std::move(config), notificationDispatcher), _cloud(cloud) {}

    void cancelNotifications() override {}
    void scheduleNotification(const LocalNotificationDef&, rt::Milliseconds overrideTime = 0) override;
    void sendLocalNotification(const rt::Value& notificationData) override;

private:
    FacebookCloudServiceManager& _cloud;
};

}  // namespace game
