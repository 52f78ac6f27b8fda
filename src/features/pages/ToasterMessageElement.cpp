#include "features/pages/ToasterMessageElement.h"

namespace game {

void ToasterMessageElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("container", _container);
    b.need("message", _message);
    b.need("tip", _tip);
    b.need("backgroundImage", _backgroundImage);
}

void ToasterMessageElement::build() {
    UIBuilderUIElement::build();
    setTouchable(false);
    _message->setText(localized(_messageKey));
    _tip->setX(_tip->x() + _options.tipOffset);
    _tip->setVisible(_options.showSpeechBubbleTip);
    _backgroundImage->setVisible(_options.backgroundImageVisible);
    _restingY = _container->y();
    _container->setScale(0);
    on(bus(), NotificationType::TOASTER_HIDE, [this] { setAlpha(0); });
}

void ToasterMessageElement::runAnimation() {
    _animating = true;
    setAlpha(1);
    _container->setAlpha(1);
    playLayoutTweens("onOpen");
    after(SHOW_TIME, [this] { finish(); });
}

void ToasterMessageElement::runFloatUpAnimation() {
    constexpr float RISE = 200;
    if (std::exchange(_animating, true)) return;
    setAlpha(1);
    tween(*_container, 0.2).from(rt::Property::ScaleX, 0).from(rt::Property::ScaleY, 0).scale(1);
    // Alpha falls from 2, and looks opaque above 1: the bubble fades out only in the last fifth of the time.
    tween(*_container, SHOW_TIME)
        .count(2, 0, [this](double alpha) { _container->setAlpha(float(alpha)); })
        .ease(rt::ease::CubicIn);
    _container->setAlpha(1);
    tween(*_container, SHOW_TIME).y(_restingY - RISE).then([this] { finish(); });
}

void ToasterMessageElement::finish() {
    _animating = false;
    _container->setScale(0);
    _container->setY(_restingY);
}

}  // namespace game
