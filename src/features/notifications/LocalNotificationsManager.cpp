#include "features/notifications/LocalNotificationsManager.h"

#include "services/bus/NotificationType.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/bridge/TryNative.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"

namespace game {

LocalNotificationsManager::LocalNotificationsManager()
    : LocalNotificationsManager(LocalNotificationConfigVO::get(), bus()) {}

void LocalNotificationsManager::build() {
    on(_dispatcher, NotificationType::ACTIVATE, [this] { onAppActivate(); });
    for (const auto& leaving : {NotificationType::DEACTIVATE, NotificationType::EXITING})
        on(_dispatcher, leaving, [this] { onAppDeactivate(); });
    onAppActivate();  // the player is back: cancels the notifications planned in the last session
}

// Also runs when a game in the background is closed: then it adds only what is not planned yet.
void LocalNotificationsManager::onAppDeactivate() {
    const std::vector<LocalNotificationDef> planned = std::exchange(_availableNotifications, {});
    calculateAvailableNotifications();
    std::erase_if(_availableNotifications, [&](const LocalNotificationDef& def) {
        return std::ranges::count(planned, def.id, &LocalNotificationDef::id) > 0;
    });
    queueNotifications();
}

void LocalNotificationsManager::onAppActivate() {
    _availableNotifications.clear();
    cancelNotifications();
}

void LocalNotificationsManager::calculateAvailableNotifications() {
    _availableNotifications.clear();
    for (auto [key, def] : _notificationConfig->notifications) {
        if (!def.requirementMet()) continue;
        def.scheduleTime();
        if (def.schedule_time != 0) _availableNotifications.push_back(std::move(def));
    }
}

void LocalNotificationsManager::queueNotifications() {
    for (const LocalNotificationDef& def : _availableNotifications) scheduleNotification(def);
}

void LocalNotificationsManager::cancelNotifications() {
    tryNative([] { Singleton::vantorMobile().cancelAllLocalNotifications(); });
}

void LocalNotificationsManager::scheduleNotification(const LocalNotificationDef& def,
                                                     rt::Milliseconds overrideTime) {
    TextManager& texts = Singleton::textManager();
    rt::Value payload = rt::Value::object({{"fireDate", overrideTime > 0 ? overrideTime : def.schedule_time},
                                           {"alertBody", texts.getText(def.textBody)}});
    if (PlatformUtil::isAndroid()) {
        payload.set("alertTitle", texts.getText(def.textTitle));
        if (BootstrapConfig::getFeaturesConfig()->expandableNotifications)
            payload.set("imgurl", def.bigImage).set("largeIconUrl", def.smallImage);
    }
    sendLocalNotification(payload);
    Singleton::user().incrementNotificationVolume(def.id);
}

void LocalNotificationsManager::sendLocalNotification(const rt::Value& notificationData) {
    tryNative([&] { Singleton::vantorMobile().scheduleLocalNotification(notificationData); });
}

}  // namespace game
