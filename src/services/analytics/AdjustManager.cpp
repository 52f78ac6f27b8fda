#include "services/analytics/AdjustManager.h"

#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/bus/AttributionNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/PlatformUtil.h"
#include "services/player/User.h"

namespace game {
namespace {

// The Amazon build has its own tokens.
std::string token(std::string_view name) {
    return Singleton::gameConfig()
        .descriptor["attributionEvents"][std::string(name) + (PlatformUtil::isAmazon() ? "_AMAZON" : "")]
        .toString();
}

}  // namespace

void AdjustManager::init() {
    once(bus(), NotificationType::APP_INIT_END, [] { trackOnce(INSTALL); });
    on(bus(), NotificationType::ENTRANCE, [this] { onEntrance(); });
    on(bus(), NotificationType::FINAL_TUTORIAL_COMPLETE, [this] { onTutorialComplete(); });
    on(bus(), NotificationType::ADX_SIGNUP, [] { trackOnce(token("SIGNUP")); });
    on(bus(), NotificationType::ADX_SIGNUP2, [] { trackOnce(token("SIGNUP2")); });
    on(bus(), NotificationType::SOCIAL, [this] { onSocial(); });
    on(bus(), NotificationType::STORE_BUY, [](const StoreSale& sale) {
        if (sale.currency_type == "dollars") Singleton::service<Adjust>().trackEvent(token("SALE"));
    });
}

void AdjustManager::onSocial() {
    trackOnce(token("SOCIAL"));
}

void AdjustManager::trackOnce(Token event) {
    Adjust& service = Singleton::service<Adjust>();
    if (Singleton::user().adjustOneTimeEvent(event) && !PlatformUtil::isSimulator() && service.isEnabled())
        service.trackEvent(event);
}

}  // namespace game
