// How a popup arrives and leaves: a list of tweens, which is computed at the last moment from the popup's
// position.
#pragma once
#include "runtime/clock/Ease.h"
#include "runtime/display/DisplayObject.h"

#include <vector>

namespace game {

class BaseUIBuilderPopup;

constexpr double TWEEN_DURATION_SECONDS = 0.25;

struct TweenRecord {
    rt::DisplayObject* tweenObject = nullptr;
    double durationSeconds = TWEEN_DURATION_SECONDS;
    double delay = 0;
    std::optional<float> startX, startY, startScaleX, startScaleY;  // start values, set at once
    std::optional<float> endX, endY, endScaleX, endScaleY, endAlpha;
    rt::Ease ease = rt::ease::QuadOut;
};

using TweenRecords = std::vector<TweenRecord>;
using TweenMotion = std::function<TweenRecords(BaseUIBuilderPopup&)>;

TweenRecords TweenInFromTop(rt::DisplayObject&);
TweenRecords TweenInFromLeft(rt::DisplayObject&);
TweenRecords TweenInFromRight(rt::DisplayObject&);
TweenRecords TweenInFromLeftThenImage(BaseUIBuilderPopup&);  // moves each part of the layout separately
TweenRecords TweenOutToBottom(rt::DisplayObject&);
TweenRecords TweenOutToTop(rt::DisplayObject&);
TweenRecords TweenOutToLeft(rt::DisplayObject&);
TweenRecords TweenOutToRight(rt::DisplayObject&);
TweenRecords NoTween(rt::DisplayObject&);

}  // namespace game
