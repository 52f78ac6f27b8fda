#include "ui/cast/boss/BossCallout.h"

#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"

namespace game {

BossCallout::BossCallout(Content content)
    : UIBuilderPopup(NAME, content.layout), _content(std::move(content)) {
    _kind = Kind::Callout;
    _tweenMotion = NoTween;
}

void BossCallout::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.maybe("number0", _numbers[0]);
    b.maybe("number1", _numbers[1]);
    b.maybe("plus1", _plus1);
    b.maybe("plus10", _plus10);
    b.maybe("text", _text);
}

void BossCallout::init() {
    UIBuilderPopup::init();
    showNumber();
    if (_text && !_content.text.empty()) _text->setText(_content.text);

    _sprite->setAlpha(0);
    tween(*_sprite, APPEAR_DURATION).alpha(1).ease(rt::ease::Linear);
    tween(*_sprite, _content.fadeDuration)
        .alpha(0)
        .ease(rt::ease::Linear)
        .delay(APPEAR_DURATION + _content.dispDuration);
    after(_content.seconds(), [this] { closePopUp(nullptr, NoTween); });
}

void BossCallout::showNumber() {
    const std::size_t digits = _content.numberKeys.size();
    if (_plus1 && _plus10) {
        _plus1->setVisible(digits == 1);
        _plus10->setVisible(digits > 1);
    }
    for (std::size_t i = 0; i < std::min(digits, _numbers.size()); ++i) {
        if (!_numbers[i]) continue;
        _numbers[i]->setAlpha(1);
        _numbers[i]->setTexture(texture(_content.numberKeys[i]), rt::Image::Fit::KeepSize);
    }
}

}  // namespace game
