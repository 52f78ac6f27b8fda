#include "features/social/LocalNotificationsFacebookManager.h"

#include "data/formats/Json.h"
#include "features/store/platform/FacebookCloudServiceManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/analytics/Logging.h"
#include "services/device/social/Facebook.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"

namespace game {

using rt::Value;

void LocalNotificationsFacebookManager::scheduleNotification(const LocalNotificationDef& def,
                                                             rt::Milliseconds overrideTime) {
    TextManager& texts = Singleton::textManager();
    sendLocalNotification(
        Value::object({{"fireDate", overrideTime > 0 ? overrideTime : def.schedule_time},
                       {"alertTitle", texts.getText(def.textTitle)},
                       {"alertBody", texts.getText(def.textBody)},
                       {"imgurl", Singleton::gameConfig().descriptor["cloudBannerUrl"].toString()},
                       {"largeIconUrl", def.smallImage}}));
    Singleton::user().incrementNotificationVolume(def.id);
}

void LocalNotificationsFacebookManager::sendLocalNotification(const Value& data) {
    if (!_cloud.isConnected() || !data["imgurl"].toBool()) return;
    const double seconds = double(data["fireDate"].toInt64() - rt::now()) / 1000;
    const LocalNotification notification(data["alertTitle"].toString(), data["alertBody"].toString(),
                                         data["imgurl"].toString(), seconds);
    Facebook::instance().gamingServices().cloudGames.scheduleLocalNotification(
        notification, [](const Value& answer) {
            if (answer.has("error"))
                Logging::logToKibana({"Facebook Cloud Notification <Error> " + rt::toJson(answer["error"])});
        });
}

}  // namespace game
