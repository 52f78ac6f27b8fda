#include "features/level/screen/ConfirmQuitGamePopUp.h"

#include "runtime/Runtime.h"
#include "services/player/LifeManager.h"

namespace game {

void ConfirmQuitGamePopUp::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("button_close", _closeButton);
    b.need("Resume_button", _resumeButton);
    b.need("Quit_button", _quitButton);
    b.need("heartSprite", _heartSprite);
}

void ConfirmQuitGamePopUp::init() {
    UIBuilderPopup::init();
    _heartSprite->setVisible(_yes && Singleton::lifeManager().userLostALife());
    if (!_yes) _yes = [] { rt::runtime().quit(); };

    tap(_closeButton, [this] { closePopUp(); });
    tap(_resumeButton, [this] { closePopUp(); });
    tap(_quitButton, [this] { closeThen(std::move(_yes)); });
}

}  // namespace game
