#include "app/startup/StartupChores.h"

#include "features/notifications/LocalNotificationsManager.h"
#include "features/notifications/NotificationsManager.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/analytics/AdjustManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/bridge/TryNative.h"
#include "services/device/crashes/Crashlytics.h"
#include "services/device/social/Facebook.h"
#include "services/gs/GS.h"
#include "services/gs/net/ServerInformation.h"
#include "services/player/User.h"

namespace game::StartupChores {
namespace {

constexpr int OLDEST_ANDROID_WITH_CHANNELS = 8;

void reportAdNetworkEvent(const std::optional<AdNetworkEvent>& event) {
    if (event && event->analyticsParams.isObject()) Singleton::trackingManager().appAdNetwork(*event);
}

}  // namespace

void startAttribution() {
    const rt::Value& settings = Singleton::gameConfig().platformSettings();
    const auto device = Singleton::vantorMobile().deviceInfo();

    rt::Value session = rt::Value::object({{"judi", device.judi}});
    if (!PlatformUtil::isSimulator()) session.set("application_cd", settings["analyticsAppId"]);
    if (PlatformUtil::isAndroid()) session.set("tg_android_id", device.androidId);
    if (PlatformUtil::isiOS()) session.set("tg_idfv", device.identifierForVendor);

    Singleton::service<Adjust>().start(rt::Value::object({{"appToken", settings["attributionToken"]},
                                                          {"environment", "production"},
                                                          {"logLevel", "suppress"},
                                                          {"sessionParameters", session},
                                                          {"appSecret", settings["attributionSecret"]}}));
}

void registerWithAdNetwork() {
    tryNative([&] { reportAdNetworkEvent(Singleton::vantorMobile().registerAppForAdNetworkAttribution()); });
}

void askForAdTrackingConsent() {
    if (!BootstrapConfig::getFeaturesConfig()->showATTPopup) return;
    const auto answered = [](TrackingStatus, const std::optional<AdNetworkEvent>& event) {
        reportAdNetworkEvent(event);
        const bool allowed =
            event && event->logError.empty() && Singleton::vantorMobile().isTrackingAuthorized();
        Facebook::instance().setAdvertiserTrackingEnabled(allowed);
    };
    tryNative([&] { Singleton::vantorMobile().showAdNetworkTrackingConsentDialog(answered); });
}

void startCrashReporter() {
    if (Singleton::gameConfig().CRASHLYTICS_ENABLED && !PlatformUtil::isSimulator())
        Singleton::service<CrashlyticsManager>().init();
}

void startLocalNotifications() {
    const Config<FeaturesConfigVO> features = BootstrapConfig::getFeaturesConfig();
    if (!features->notification_revamp_enable) return Singleton::notificationsManager().init();

    const bool isRecentAndroid =
        PlatformUtil::isAndroid() && !checkOSVersion(Singleton::vantorMobile().deviceInfo().osVersion);
    if (features->enableNotifications && (PlatformUtil::isiOS() || isRecentAndroid))
        Singleton::service<LocalNotificationsManager>();
}

bool checkOSVersion(std::string_view osVersion) {
    const std::size_t number = osVersion.find_first_of("0123456789");
    if (number == osVersion.npos) return false;
    return std::atoi(std::string(osVersion.substr(number, 4)).c_str()) < OLDEST_ANDROID_WITH_CHANNELS;
}

void reportSession() {
    VantorMobileWrapper& device = Singleton::vantorMobile();
    const auto info = device.deviceInfo();
    if (info.deviceToken.find('{') != std::string::npos)
        tryNative([&] { device.registerForNotifications(); });
    tryNative(
        [&] { device.createDefaultNotificationChannel("Hollowmere", "Hollowmere notification channel"); });

    Singleton::trackingManager().sessionData(gs::playerAlias(), info.deviceToken, info.deviceId, info.judi);
    Singleton::trackingManager().flush();
}

void forgetStalePurchaseTime() {
    if (Singleton::user().lastPurchaseTimestamp() == 0)
        Singleton::gs().setIdentifier("lastPurchaseTimestamp", 0);
}

void countStartForQuantitySales() {
    User& user = Singleton::user();
    const rt::Value sales = user.getFeatureData("SessionQuantitySale", "sales");
    for (const auto& [sale, starts] : sales.members())
        user.setFeatureData("SessionQuantitySale", "sales." + sale, starts.toInt() + 1);
}

}  // namespace game::StartupChores
