#include "features/title/Scenery.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/device/PlatformUtil.h"

namespace game {

float Scenery::scaleOf(Fit fit) {
    const rt::Size stage = rt::runtime().stage().size();
    const float toHeight = stage.height / DESIGN.height;
    if (fit == Fit::Cover) return std::max(toHeight, stage.width / BACKDROP_WIDTH);
    return std::min(toHeight, stage.width / DESIGN.width);
}

void Scenery::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.maybe("leftEdge", _leftEdge);
    b.maybe("rightEdge", _rightEdge);
}

void Scenery::build() {
    UIBuilderUIElement::build();
    place();
    on(rt::runtime().stage(), rt::RESIZE, [this] { place(); });
}

void Scenery::place() {
    const rt::Size stage = rt::runtime().stage().size();
    const float scale = scaleOf(_fit);
    const float spareWidth = stage.width - DESIGN.width * scale;
    const float spareHeight = stage.height - DESIGN.height * scale;
    setScale(scale);
    setX(spareWidth / 2);
    switch (_fit) {
    case Fit::Cover: setY(spareHeight / 2); break;
    case Fit::Top: setY(PlatformUtil::notchHeight()); break;
    case Fit::Bottom: setY(spareHeight); break;
    }

    const float reach = spareWidth / 2 / scale;
    if (_leftEdge) _leftEdge->setX(-reach);
    if (_rightEdge) _rightEdge->setX(reach);
}

}  // namespace game
