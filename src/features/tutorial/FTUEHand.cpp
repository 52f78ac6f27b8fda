#include "features/tutorial/FTUEHand.h"

namespace game {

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

}  // namespace game
