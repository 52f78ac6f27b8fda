#include "features/social/popups/SaveYourProgressPopup.h"

#include "services/GameConfig.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"

namespace game {

void SaveYourProgressPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("exitButton", _exitButton);
    b.need("fbButton", _fbButton);
    b.need("siwaButton", _siwaButton);
    b.need("fbIncentive", _fbIncentive);
    b.need("fbIncentiveQty", _fbIncentiveQty);
    b.need("siwaIncentive", _siwaIncentive);
    b.need("siwaIncentiveQty", _siwaIncentiveQty);
    b.need("signInSiwaTxt", _signInSiwaTxt);
    b.need("appleTxt", _appleTxt);
}

void SaveYourProgressPopup::init() {
    UIBuilderPopup::init();
    tap(_fbButton, [this] { close(_fbCallback); });
    tap(_siwaButton, [this] { close(_siwaCallback); });
    tap(_exitButton, [this] { close(_exitCallback); });

    if (Singleton::textManager().locale() == "ja-JP") {  // "my phone" stands before "sign in with"
        constexpr float LOWER = 5;
        const rt::Point signIn{_signInSiwaTxt->x(), _signInSiwaTxt->y()};
        _signInSiwaTxt->setPosition(_appleTxt->x(), _appleTxt->y() + LOWER);
        _appleTxt->setPosition(signIn.x, signIn.y);
    }
    const GameConfig& game = Singleton::gameConfig();
    _fbIncentive->setVisible(!Singleton::user().connectedToFB());
    _fbIncentiveQty->setText("+" + std::to_string(game.FB_INCENTIVE_REWARD_QTY));
    _siwaIncentive->setVisible(!Singleton::user().connectedToSIWA());
    _siwaIncentiveQty->setText("+" + std::to_string(game.SIWA_INCENTIVE_REWARD_QTY));
    playLayoutTweens();
}

void SaveYourProgressPopup::close(rt::Action& action) {
    closePopUp();
    if (action) std::exchange(action, nullptr)();
}

}  // namespace game
