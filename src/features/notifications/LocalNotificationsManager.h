#pragma once
#include "features/notifications/LocalNotificationDef.h"

namespace game {

// The newer planner of the phone's notifications, used if `notification_revamp_enable` is set. It schedules
// them when the game goes to the background, and cancels them all when it comes back.
class LocalNotificationsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "LocalNotificationsManager";

    LocalNotificationsManager();  // listens on the app's bus
    LocalNotificationsManager(Config<LocalNotificationConfigVO> config,
                              rt::EventDispatcher& notificationDispatcher)
        : _notificationConfig(std::move(config)), _dispatcher(notificationDispatcher) {}

    void onAppDeactivate();
    void onAppActivate();

    void calculateAvailableNotifications();
    const std::vector<LocalNotificationDef>& availableNotifications() const {
        return _availableNotifications;
    }
    void queueNotifications();
    virtual void cancelNotifications();
    virtual void scheduleNotification(const LocalNotificationDef&, rt::Milliseconds overrideTime = 0);
    virtual void sendLocalNotification(const rt::Value& notificationData);

protected:
    void build() override;

private:
    Config<LocalNotificationConfigVO> _notificationConfig;
    rt::EventDispatcher& _dispatcher;
    std::vector<LocalNotificationDef> _availableNotifications;
};

}  // namespace game
