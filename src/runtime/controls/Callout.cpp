#include "runtime/controls/Callout.h"

#include "runtime/Runtime.h"
#include "runtime/controls/Theme.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/PopupLayer.h"
#include "runtime/touch/Touch.h"

namespace rt {

Callout& Callout::show(Ref<DisplayObject> content, DisplayObject& origin) {
    const auto callout = make<Callout>(std::move(content), origin);
    PopupLayer::current().addPopUp(callout);
    callout->follow();
    return *callout;
}

Callout::Callout(Ref<DisplayObject> content, DisplayObject& origin)
    : _face(&addChild(Theme::current().makeSkin(Skin::Callout))), _content(&addChild(std::move(content))),
      _origin(origin) {
    everyFrame([this](double) {
        const DisplayObject* about = _origin.get();
        about && about->stage() ? follow() : close();
    });
    on(runtime().stage(), TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::Began && !touch.isOn(*this)) close();
    });
}

Size Callout::measure() {
    return _content->bounds().inflated(Theme::current().padding).size();
}

void Callout::arrange(Size box) {
    stretch(*_face, Rect::of(box));
    _content->setPosition(_content->position() + Rect::of(box).center() - _content->bounds().center());
}

void Callout::follow() {
    const Rect origin = _origin.get()->globalBounds();
    const Size stage = runtime().stage().size(), size = box();
    const bool fitsBelow = origin.bottom() + size.height <= stage.height;
    setPosition(std::max(0.f, std::min(origin.center().x - size.width / 2, stage.width - size.width)),
                fitsBelow ? origin.bottom() : origin.y - size.height);
}

}  // namespace rt
