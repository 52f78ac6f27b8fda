#include "ui/popups/CalloutText.h"

#include "runtime/navigation/PopupLayer.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

namespace {
constexpr float WIDTH_SHARE = 0.75f;
constexpr float WIDEST_ASPECT = 2.f / 3;  // in a wide window, the text is as large as on the widest phone
}  // namespace

CalloutText::CalloutText(rt::Texture texture, double duration, double delay, Modality modality)
    : BaseUIBuilderPopup(NAME, "", BackKey::Ignored, modality), _texture(std::move(texture)),
      _duration(duration), _delay(delay) {
    _kind = Kind::Callout;
    _tweenMotion = NoTween;
    _overlay = rt::PopupLayer::defaultOverlay;
    setTouchable(false);
}

void CalloutText::pushToQueue(rt::Action shown, TweenMotion motion, OverlayFactory overlay) {
    if (motion) _tweenMotion = std::move(motion);
    if (overlay) _overlay = std::move(overlay);
    showAfter(0, std::move(shown));
}

// During the delay, the popup layer keeps the callout alive. Its picture is added after the delay.
void CalloutText::showAfter(double delaySeconds, rt::Action shown) {
    rt::PopupLayer::current().addChild(*this);
    after(delaySeconds, [this, shown = std::move(shown)]() mutable { displayPopUp(std::move(shown)); });
}

void CalloutText::onDisplayPopUpTweenComplete(rt::Action shown) {
    animate();
    on(bus(), NotificationType::MAP_READY, [this] { onExit(); });
    BaseUIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
}

void CalloutText::animate() {
    rt::DisplayObject& picture = _content ? addChild(_content) : add<rt::Image>(_texture);
    picture.alignPivot();
    const float room = std::min(LayoutUtils::stageWidth(), LayoutUtils::stageHeight() * WIDEST_ASPECT);
    const float fullScale = WIDTH_SHARE * room / std::max(picture.localBounds().width, 1.f);
    picture.setAlpha(0);
    picture.setScale(0);
    tween(picture, _duration)
        .scale(fullScale)
        .alpha(1)
        .ease(rt::ease::CubicOut)
        .delay(_delay)
        .repeat(1)
        .repeatDelay(repeatDelay)
        .yoyo();
    after(2 * _duration + _delay + repeatDelay, [this] { closePopUp(nullptr, NoTween); });
}

}  // namespace game
