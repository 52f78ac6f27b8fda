#include "features/social/page/SocialScreenTabButton.h"

#include "features/social/SocialInterface.h"
#include "features/social/inbox/Letters.h"
#include "services/bus/SocialNotifications.h"

namespace game {

using namespace NotificationType;

void SocialScreenTabButton::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("button", _button);
    b.need("notificationBubble", _notificationBubble);
}

void SocialScreenTabButton::build() {
    UIBuilderUIElement::build();
    _notificationBubble->setVisible(false);
    tap(_button, [this] {
        bus().send(SOCIAL_SCREEN_TAB_UPDATE, rt::Value::object({{"type", _type}}));
        changeState(STATE_SELECTED);
    });
    on(bus(), SOCIAL_SCREEN_TAB_UPDATE, [this](const rt::Value& shown) {
        const bool isOther = shown.has("type") && shown["type"] != _type;
        changeState(isOther ? STATE_UNSELECTED : STATE_SELECTED);
    });
}

void SocialScreenTabButton::changeState(std::string_view state) {
    if (!_configuration[_type].toBool()) state = STATE_BLOCKED;
    for (const auto& face : _button->children()) face->setVisible(face->name() == state);
    _button->setTouchable(state == STATE_UNSELECTED);
}

void SocialScreenNotificationButton::bind(rt::Binder& b) {
    SocialScreenTabButton::bind(b);
    b.need("connectToFacebook", _connectToFacebook);
}

void SocialScreenNotificationButton::build() {
    SocialScreenTabButton::build();
    on(SocialDataManager::instance(), SocialDataManager::REFRESHED, [this] { setBubble(); });
    on(bus(), SOCIAL_SCREEN_UPDATE, [this] { setBubble(); });
    setBubble();
}

void SocialScreenNotificationButton::setBubble() {
    const std::size_t letters = Letters::count();
    const bool connected = Singleton::socialInterface().isFacebookConnected();
    _notificationBubble->setVisible(connected);
    _notificationBubble->setAlpha(letters > 0 ? 1 : 0.4f);
    _connectToFacebook->setVisible(!connected);
    part<rt::TextField>(*_notificationBubble, "count").setText(letters <= 9 ? std::to_string(letters) : "+9");
}

}  // namespace game
