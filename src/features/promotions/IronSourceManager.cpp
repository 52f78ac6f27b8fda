#include "features/promotions/IronSourceManager.h"

#include "services/bus/StoreNotifications.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

void IronSourceManager::playVideo(const rt::Action& paid, std::string_view /*zone*/,
                                  std::string_view /*reward*/, int /*amount*/) {
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
    if (videosFail) return Singleton::notificationDispatcher().send(NotificationType::REWARD_VIDEO_FAIL);
    paid();
    Singleton::notificationDispatcher().send(NotificationType::REWARD_VIDEO_SUCCESS);
}

}  // namespace game
