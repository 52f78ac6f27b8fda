#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/controls/Group.h"

#include <string>

namespace rt {
class Label;
}

namespace game {

// Buttons that move a date and time by days, hours and minutes, but not before `minimum`. Sends rt::CHANGE.
class DateTimeSpinner : public rt::Group {
public:
    DateTimeSpinner(rt::Milliseconds minimum, rt::Milliseconds value);

    rt::Milliseconds value() const { return _value; }
    void setValue(rt::Milliseconds);

    static std::string textOf(rt::Milliseconds);  // local date and time

private:
    void build() override;

    rt::Milliseconds _minimum, _value;
    rt::Label* _text = nullptr;
};

}  // namespace game
