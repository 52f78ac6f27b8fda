#pragma once
#include "runtime/controls/Control.h"

namespace rt {

class Label;
struct Touch;

struct Range {
    double minimum = 0, maximum = 1;
    double step = 0;  // 0: any value
};

// A control that holds a number, and sends CHANGE when that changes.
class RangeControl : public Control {
public:
    explicit RangeControl(Range range = {}) : _range(range), _value(range.minimum) {}

    double value() const { return _value; }
    void setValue(double);  // to the nearest step within the range
    const Range& range() const { return _range; }

    DisplayObject* hitTest(Point local) override { return hitWholeBox(local); }

private:
    Range _range;
    double _value;
};

class Slider : public RangeControl {
public:
    using RangeControl::RangeControl;

protected:
    void build() override;
    Size measure() override;
    void arrange(Size) override;

private:
    void onTouch(const Touch&, Event&);

    DisplayObject* _track = nullptr;
    DisplayObject* _fill = nullptr;
    DisplayObject* _knob = nullptr;
};

// A number between a minus and a plus button.
class NumericStepper : public RangeControl {
public:
    using RangeControl::RangeControl;

protected:
    void build() override;
    Size measure() override;
    void arrange(Size) override;

private:
    Control& addStepButton(std::string_view name, std::string_view label, int direction);

    DisplayObject* _track = nullptr;
    Control* _decrement = nullptr;
    Control* _increment = nullptr;
    Label* _number = nullptr;
};

}  // namespace rt
