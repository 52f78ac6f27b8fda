// Functions that `services` and `ui` declare, but that need campaigns, adverts or the popup flow.
#include "features/promotions/CRMManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "services/sound/Sounds.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

bool FLPopUpManager::campaignIsShowing() {
    return Singleton::crmManager().hasPopup();
}

void NetworkUnavailablePopup::markShown() {
    Singleton::popupFlowManager().setShown(PopupFlowManager::NETWORK_UNAVAILABLE_POPUP);
}

bool Sounds::advertIsPlaying() {
    return Singleton::adVideoManager().adPlaying();
}

}  // namespace game
