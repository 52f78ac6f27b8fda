#include "features/social/popups/ConnectToFacebookPopup.h"

#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/gs/GS.h"
#include "services/player/User.h"

namespace game {

static constexpr double LONGEST_WAIT = 5;

ConnectToFacebookPopup::ConnectToFacebookPopup(rt::Action connected)
    : ConnectToFacebookPopup(std::move(connected), Options()) {}

ConnectToFacebookPopup::ConnectToFacebookPopup(rt::Action connected, Options options)
    : ThemedPopup(NAME, "fb_connect", BackKey::Closes), _connected(std::move(connected)), _options(options) {}

void ConnectToFacebookPopup::bind(rt::Binder& b) {
    ThemedPopup::bind(b);
    b.need("button_close", _button_close);
    b.need("connectButton", _connectButton);
    b.need("incentive", _incentive);
    b.need("incentiveQty", _incentiveQty);
}

void ConnectToFacebookPopup::init() {
    ThemedPopup::init();
    _incentive->setVisible(!Singleton::user().connectedToFB());
    _incentiveQty->setText("+" + std::to_string(Singleton::gameConfig().FB_INCENTIVE_REWARD_QTY));
    tap(_button_close, [this] { closePopUp(); });
    tap(_connectButton, [this] {
        FacebookManager::instance().loginWithCallback(
            {.source = TrackingManager::SOCIAL_CONNECT_FROM_SETTINGS_POPUP, .quiet = _options.quiet},
            [popup = rt::Weak(*this)](FacebookManager::Outcome outcome) {
                popup.with([outcome](ConnectToFacebookPopup& open) { open.onFacebook(outcome); });
            });
    });
}

void ConnectToFacebookPopup::onFacebook(FacebookManager::Outcome outcome) {
    if (outcome != FacebookManager::Outcome::SocialReady) return closePopUp();
    if (_options.waitForUserStateUpdate) {
        _waiting.once(Singleton::gs(), GS::STATE_CHANGE, [this] { finish(); });
        _waiting.after(LONGEST_WAIT, [this] { finish(); });
    } else {
        finish();
    }
}

void ConnectToFacebookPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    _waiting.end();
    if (isInitialized()) playLayoutTweens("onClose");
    ThemedPopup::closePopUp(std::move(closed), std::move(motion));
}

}  // namespace game
