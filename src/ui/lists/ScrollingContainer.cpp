#include "ui/lists/ScrollingContainer.h"

#include "runtime/touch/Touch.h"

namespace game {

void ScrollingContainer::build() {
    ScrollContainer::build();
    on(*this, rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase == rt::TouchPhase::Began) _positionAtTouch = scrollPosition().y;
    });
}

rt::DisplayObject* ScrollingContainer::addScrollItem(std::string_view instanceName) {
    rt::Ref<rt::DisplayObject> item = _factory->createScrollItem(instanceName);
    return item ? &content().addChild(std::move(item)) : nullptr;
}

}  // namespace game
