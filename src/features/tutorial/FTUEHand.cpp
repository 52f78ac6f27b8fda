#include "features/tutorial/FTUEHand.h"

namespace game {
namespace {

constexpr rt::Point FINGERTIP{-45, -55};  // from the hand's middle

}  // namespace

void FTUEHand::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("placeHolder", _placeHolder);
}

void FTUEHand::build() {
    UIBuilderUIElement::build();
    const rt::Rect place = _placeHolder->localBounds();
    _placeHolder->setTouchable(false);
    _placeHolder->removeChildren();
    _clip = &_placeHolder->add<rt::FrameClip>(
        std::vector{texture("ftue_hand"), texture("ftue_hand_1"), texture("ftue_hand_2")}, 5.f);
    _clip->setSize(place.width, place.height);
    _clip->alignPivot();
    _clip->setPosition(place.center());
    _sprite->alignPivot();
}

void FTUEHand::follow(rt::DisplayObject& target, float shareOfWidth) {
    const auto place = [this, shareOfWidth, followed = rt::Weak<rt::DisplayObject>(target)] {
        const auto there = followed.lock();
        if (!there || !parent()) return;
        const rt::Point right{shareOfWidth * there->localBounds().width, 0};
        setPosition(there->localTo(*parent(), there->pivot() + right) - FINGERTIP * _sprite->scale());
    };
    place();
    everyFrame([place](double) { place(); });
}

}  // namespace game
