#include "features/rewards/RewardElement.h"

#include "runtime/Runtime.h"
#include "services/bus/RewardNotifications.h"

#include <numbers>

namespace game {

void RewardElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("image", _image);
    b.need("amount", _amount);
    b.maybe("rewardButton", _rewardButton);
    b.maybe("glow", glow);
    b.maybe("ray", _ray);
    b.maybe("mainContainer", _mainContainer);
    b.maybe("textTween", _textTween);
    b.maybe("goal", goal);
    b.maybe("target", target);
    b.maybe("badge", badge);
}

void RewardElement::build() {
    UIBuilderUIElement::build();
    if (_layoutName == LEVEL_LAYOUT) {
        on(bus(), NotificationType::REWARD_MULTIPLIER_UPDATE,
           [this](int multiplier) { showMultiplied(multiplier); });
    }
    const bool isMovesBooster = _options.inGameReward && _reward.name == "plus_extra_moves";
    showIcon(*_image, isMovesBooster ? "add_moves_booster_icon_1" : _reward.asset);
    showAmount();
    scaleIcon();
    tap(_rewardButton, [this] { claim(); });
    if (_options.startAnimated) activateLightRotation();
}

void RewardElement::showIcon(rt::Image& image, std::string_view asset) {
    const rt::Rect frame = image.bounds();
    image.setTexture(texture(asset));
    const rt::Size size = image.box();
    const float fit = std::min(frame.width / size.width, frame.height / size.height);
    image.setScale(1);
    image.setBox({size.width * fit, size.height * fit});
    image.alignPivot();
    image.setPosition(frame.center());
}

std::string RewardElement::ownAmountText(const RewardDef& reward) {
    return (reward.isPack() ? "" : "x") + reward.fixedAmount();
}

void RewardElement::showAmount() {
    if (!_options.fixedAmount.empty()) return _amount->setText(_options.fixedAmount);
    if (_reward.type == Rewarder::REWARD_COMPONENT)
        return _amount->setText(localized(_reward.name + "-name"));
    _amount->setText(ownAmountText(_reward));
    if (_reward.type == Rewarder::REWARD_COLLECTION_STICKER) _amount->setVisible(_reward.amount > 1);
}

// Some icons fill more of their square than others, so they are made smaller.
void RewardElement::scaleIcon() {
    float scale = _options.fixedScale != 0 ? _options.fixedScale : 1;
    if (std::ranges::count(Rewarder::REWARD_COMPONENT_LIST, _reward.type)) scale *= 0.95f;
    if (_reward.type == Rewarder::REWARD_HEIST_BAG) scale *= 0.7f;
    if (_reward.type == Rewarder::REWARD_STICKER_PACK) scale *= 0.8f;
    _image->setScale(scale);
}

void RewardElement::claim() {
    _rewardButton->setTouchable(false);
    Rewarder::showRewardPopup(_reward,
                              {.mode = RewardShow::AtOnce, .rolledStickers = _options.rolledStickers});
    bus().send(NotificationType::CLAIM_REWARD, this);
}

void RewardElement::activateLightRotation() {
    _lightListeners.end();
    _lightListeners.on(bus(), NotificationType::ACTIVATE, [this] { onActivate(); });
    _lightListeners.on(bus(), NotificationType::DEACTIVATE, [this] { onDeactivate(); });
    onActivate();
}

void RewardElement::onActivate() {
    constexpr float TURN = 2 * std::numbers::pi_v<float>;
    _light.end();
    for (rt::DisplayObject* light : {_ray, static_cast<rt::DisplayObject*>(glow)}) {
        if (!light) continue;
        light->movePivot(light->localBounds().center());
        _light.tween(*light, TURN)
            .by(rt::Property::Rotation, TURN)
            .ease(rt::ease::Linear)
            .endless()
            .delay(rt::runtime().random().uniform());
    }
}

void RewardElement::onDeactivate() {
    _light.end();
}

void RewardElement::showMultiplied(int multiplier) {
    const double wait = (multiplier - 1) * MULTIPLIER_STEP_SECONDS;
    after(wait, [this] { bounceAnimation(); });
    after(wait + MULTIPLIER_TEXT_DELAY, [this, multiplier] {
        _amount->setText(rt::numberToText(std::ceil(multiplier * _reward.amount)));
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
