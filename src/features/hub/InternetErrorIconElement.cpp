#include "features/hub/InternetErrorIconElement.h"

#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

void InternetErrorIconElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("connectionButton", _connectionButton);
}

void InternetErrorIconElement::build() {
    UIBuilderUIElement::build();
    tap(_connectionButton, [] { rt::make<NetworkUnavailablePopup>()->displayPopUp(); });
    showStatus(Singleton::networkAvailable());
    on(bus(), NotificationType::NETWORK_STATUS_CHANGED, [this](bool online) { showStatus(online); });
}

void InternetErrorIconElement::showStatus(bool online) {
    setVisible(!online);
    _connectionButton->setEnabled(!online);
}

}  // namespace game
