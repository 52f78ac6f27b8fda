#include "features/rewards/RewardElement.h"

namespace game {

void RewardElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("image", _image);
    b.need("amount", _amount);
    b.maybe("mainContainer", _mainContainer);
    b.maybe("textTween", _textTween);
}

void RewardElement::build() {
    UIBuilderUIElement::build();
    _image->setTexture(texture(_reward.asset), rt::Image::Fit::KeepSize);
    _amount->setText("x" + rt::numberToText(_reward.amount));
    if (_layoutName != LEVEL_LAYOUT) return;
    on(bus(), NotificationType::REWARD_MULTIPLIER_UPDATE,
       [this](const rt::Value& update) { showMultiplied(update["multiplier"].toInt()); });
}

void RewardElement::showMultiplied(int multiplier) {
    const double wait = (multiplier - 1) * MULTIPLIER_STEP_SECONDS;
    after(wait, [this] { bounceAnimation(); });
    after(wait + MULTIPLIER_TEXT_DELAY, [this, multiplier] {
        _amount->setText(rt::numberToText(multiplier * std::ceil(_reward.amount)));
        _amount->setVisible(true);
    });
}

void RewardElement::bounceAnimation() {
    if (!_mainContainer || !_textTween) return;
    _mainContainer->setScale(1.5f);
    _textTween->setScale(1.5f);
    tween(*_mainContainer, 0.3).scale(1).ease(rt::ease::Linear);
    tween(*_textTween, 0.07).scale(1).ease(rt::ease::Linear).delay(0.1);
}

}  // namespace game
