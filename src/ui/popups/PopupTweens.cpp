#include "ui/popups/PopupTweens.h"

#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

namespace {

using LayoutUtils::stageHeight;
using LayoutUtils::stageWidth;

// Less overshoot than usual, because the popup crosses a whole stage.
constexpr rt::Ease ARRIVING = rt::ease::back(rt::Ease::Mode::Out, 0.8f);
constexpr rt::Ease LEAVING = rt::ease::QuadIn;

TweenRecord slide(rt::DisplayObject& object, rt::Point fromOffset, rt::Point toOffset, rt::Ease ease) {
    const rt::Point from = object.position() + fromOffset, to = object.position() + toOffset;
    return {
        .tweenObject = &object, .startX = from.x, .startY = from.y, .endX = to.x, .endY = to.y, .ease = ease};
}

}  // namespace

TweenRecords TweenInFromTop(rt::DisplayObject& object) {
    return {slide(object, {0, -stageHeight()}, {}, ARRIVING)};
}

TweenRecords TweenInFromLeft(rt::DisplayObject& object) {
    return {slide(object, {-stageWidth(), 0}, {}, ARRIVING)};
}

TweenRecords TweenInFromRight(rt::DisplayObject& object) {
    return {slide(object, {stageWidth(), 0}, {}, ARRIVING)};
}

TweenRecords TweenInFromLeftThenImage(BaseUIBuilderPopup& popup) {
    TweenRecords records;
    for (int index = popup.sprite()->numChildren() - 1; index >= 0; --index) {
        records.push_back(slide(popup.sprite()->childAt(index), {-stageWidth(), 0}, {}, rt::ease::Linear));
    }
    return records;
}

TweenRecords TweenOutToBottom(rt::DisplayObject& object) {
    return {slide(object, {}, {0, stageHeight()}, LEAVING)};
}

TweenRecords TweenOutToTop(rt::DisplayObject& object) {
    return {slide(object, {}, {0, -stageHeight()}, LEAVING)};
}

TweenRecords TweenOutToLeft(rt::DisplayObject& object) {
    return {slide(object, {}, {-stageWidth(), 0}, LEAVING)};
}

TweenRecords TweenOutToRight(rt::DisplayObject& object) {
    TweenRecord record = slide(object, {}, {stageWidth(), 0}, LEAVING);
    record.startScaleX = record.startScaleY = record.endScaleX = record.endScaleY = 1;
    return {record};
}

TweenRecords NoTween(rt::DisplayObject&) {
    return {};
}

}  // namespace game
