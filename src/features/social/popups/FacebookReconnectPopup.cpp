#include "features/social/popups/FacebookReconnectPopup.h"

#include "features/social/FacebookManager.h"
#include "ui/popups/PopupClasses.h"

namespace game {

static const PopupClasses::Entry ENTRY{
    FacebookReconnectPopup::NAME, [](const PopupContext&) { return rt::make<FacebookReconnectPopup>(); }};

void FacebookReconnectPopup::bind(rt::Binder& b) {
    ThemedPopup::bind(b);
    b.need("button_close", _button_close);
    b.need("connectButton", _connectButton);
}

void FacebookReconnectPopup::init() {
    ThemedPopup::init();
    tap(_button_close, [this] { onClose(); });
    tap(_connectButton, [this] { onReconnect(); });
}

// Only the close button signs the player out.
void FacebookReconnectPopup::onClose() {
    closeThen([this] {
        onButtonClick("exit");
        FacebookManager::instance().logout();
    });
}

void FacebookReconnectPopup::onReconnect() {
    closeThen([] { FacebookManager::instance().login(); });
}

}  // namespace game
