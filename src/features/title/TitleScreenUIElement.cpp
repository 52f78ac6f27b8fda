#include "features/title/TitleScreenUIElement.h"

#include "features/social/identity/SIWAManager.h"
#include "features/social/popups/SaveYourProgressPopup.h"
#include "services/GameConfig.h"
#include "services/player/User.h"

namespace game {

TitleScreenUIElement::TitleScreenUIElement(Player player, rt::Action play, std::function<void()> connect)
    : Scenery(NAME, Singleton::siwaManager().appleAuthIsAvailable() ? "title_screen_ios" : "title_screen",
              Fit::Bottom),
      _player(player), _play(std::move(play)), _connect(std::move(connect)) {}

void TitleScreenUIElement::bind(rt::Binder& b) {
    Scenery::bind(b);
    b.need("playLoginButton", _playLoginButton);
    b.need("playNotLoginButton", _playNotLoginButton);
    b.need("fbButton", _fbButton);
    b.need("fbIncentive", _fbIncentive);
    b.need("fbIncentiveQty", _fbIncentiveQty);
    b.need("glow", _glow);
}

void TitleScreenUIElement::build() {
    Scenery::build();
    // If the layout cannot be loaded, `_sprite` is a column of plain buttons (UIBuilder::standInFor), which
    // the base class hides. Without these buttons, the player could not start the game.
    _sprite->setVisible(true);

    const bool connected = _player == Player::Connected;
    _playLoginButton->setVisible(connected);
    _playNotLoginButton->setVisible(!connected);
    _fbButton->setVisible(!connected);
    _fbIncentive->setVisible(false);
    once(*_playLoginButton, rt::TRIGGERED, [this] { _play(); });
    tap(_playNotLoginButton, [this] { _play(); });
    if (!connected) offerToConnect();

    _glow->setY((connected ? _playLoginButton : _playNotLoginButton)->y());
    tween(*_glow, 1).alpha(0).yoyo().endless();
    playLayoutTweens("onOpen");
}

void TitleScreenUIElement::offerToConnect() {
    if (Singleton::siwaManager().appleAuthIsAvailable()) {
        tap(_fbButton, [this] { rt::make<SaveYourProgressPopup>(_connect, nullptr)->displayPopUp(); });
        return;
    }
    _fbIncentive->setVisible(!Singleton::user().connectedToFB());
    _fbIncentiveQty->setText("+" + std::to_string(Singleton::gameConfig().FB_INCENTIVE_REWARD_QTY));
    tap(_fbButton, [this] { _connect(); });
}

}  // namespace game
