#include "ui/DisplayUtils.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace game {

void DisplayUtils::movePivot(rt::DisplayObject& object, rt::Point pivot) {
    if (object.pivotX() != 0) return;
    object.setPivot(pivot);
    object.setPosition(object.position() + pivot);
}

void DisplayUtils::movePivotToCenter(rt::DisplayObject& object) {
    movePivot(object, {object.width() / 2, object.height() / 2});
}

void DisplayUtils::resetPivot(rt::DisplayObject& object) {
    object.setPosition(object.position() - object.pivot());
    object.setPivot({});
}

void DisplayUtils::copyDisplayProperties(const rt::DisplayObject& source, rt::DisplayObject& target) {
    target.setSize(source.width(), source.height());
    target.setPivot(source.pivot());
    target.setPosition(source.position());
}

void DisplayUtils::addToStage(rt::DisplayObject& object, float scaleMultiplier) {
    const rt::Point place = object.localToGlobal(object.pivot());
    float scale = scaleMultiplier;
    for (const rt::Container* above = object.parent(); above; above = above->parent())
        scale *= above->scale();
    rt::runtime().stage().addChild(object);
    object.setPosition(place);
    object.setScale(object.scaleX() * scale, object.scaleY() * scale);
}

}  // namespace game
