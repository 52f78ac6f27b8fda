#include "features/pages/bars/MainMapBottomButton.h"

#include "services/bus/AlbumNotifications.h"
#include "services/bus/DioramaNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"

namespace game {

using namespace NotificationType;

void MainMapBottomButton::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("button", _button);
    b.need("notificationContainer", _notificationContainer);
    b.need("pearlText", _pearlText);
    b.need("notificationIcon", _notificationIcon);
}

static std::string nameForTutorials(std::string screenId) {
    if (screenId == "collections") return "bottomHudAlbum";
    screenId.front() = char(std::toupper(screenId.front()));
    return "bottomHud" + screenId;
}

void MainMapBottomButton::build() {
    UIBuilderUIElement::build();
    setName(_screenId + "Tab");
    _sprite->setName(nameForTutorials(_screenId));
    clearNotifications();
    tap(_button, [this] { onTriggered(); });
    on(bus(), NEW_SCREEN_READY, [this](const rt::Value& ready) { onNewScreenReady(ready["screen"].text()); });
    on(bus(), DISABLE_MAIN_MAP_BUTTONS, [this] { _active = false; });
    on(bus(), ENABLE_MAIN_MAP_BUTTONS, [this] { _active = true; });
    init();
}

void MainMapBottomButton::onTriggered() {
    if (!_active) return;
    clearNotifications();
    bus().send(CHANGE_CURRENT_SCREEN, _screenId);
}

void MainMapBottomButton::onNewScreenReady(std::string_view shown) {
    _currentScreen = shown;
    if (shown != _screenId) return;
    clearNotifications();
    setNotificationIcon();
}

}  // namespace game
