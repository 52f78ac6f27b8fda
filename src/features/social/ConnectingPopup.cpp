#include "features/social/ConnectingPopup.h"

#include "features/social/FacebookManager.h"
#include "services/ServicesManager.h"
#include "services/bus/SocialNotifications.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

ConnectingPopup::ConnectingPopup(ExitButton exitButton)
    : GenericImagePopup(
          NAME, {"fb_connected", localized("connecting_to_fb_title"), localized("connecting_to_fb_body")},
          nullptr),
      _exitButton(exitButton) {
    _backKey = BackKey::Ignored;
}

void ConnectingPopup::postInit() {
    GenericImagePopup::postInit();
    _okButton->setVisible(false);
    _button_close->setVisible(_exitButton == ExitButton::Shown);
    _warning_text->setText(localized("facebook_connect_warn_desc"));

    auto& social = FacebookManager::instance();
    on(social, SocialEventType::READY, [this] { leave(); });
    // A player who cancels gets a message about that, not the one about a missing network.
    on(social, SocialEventType::LOGIN_CANCELED, [this] {
        giveWayTo([] {
            rt::make<GenericImagePopup>("fb_connected", localized("social_canceled_title"),
                                        localized("social_canceled_body"))
                ->displayPopUp();
        });
    });
    on(social, SocialEventType::LOGIN_FAILED,
       [this] { giveWayTo([] { rt::make<NetworkUnavailablePopup>()->displayPopUp(); }); });
    bus().send(NotificationType::FACEBOOK_CONNECTION, true);
}

void ConnectingPopup::leave() {
    if (isClosing()) return;
    onExit();
    bus().send(NotificationType::FACEBOOK_CONNECTION, false);
}

void ConnectingPopup::giveWayTo(rt::Action showMessage) {
    forceExit = true;
    closeThen([showMessage = std::move(showMessage)] {
        showMessage();
        bus().send(NotificationType::FACEBOOK_CONNECTION, false);
    });
}

}  // namespace game
