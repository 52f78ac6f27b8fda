#include "ui/developer/DateTimeSpinner.h"

#include "ui/developer/PlumageUIUtil.h"

#include <ctime>

namespace game {

using namespace PlumageUIUtil;

DateTimeSpinner::DateTimeSpinner(rt::Milliseconds minimum, rt::Milliseconds value)
    : Group({.kind = rt::Arrangement::Vertical, .gap = GAP / 2}), _minimum(minimum),
      _value(std::max(minimum, value)) {}

void DateTimeSpinner::build() {
    Group::build();
    constexpr rt::Milliseconds MINUTE = 60'000, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
    constexpr std::pair<const char*, rt::Milliseconds> STEPS[] = {
        {"-1d", -DAY}, {"-1h", -HOUR}, {"-1m", -MINUTE}, {"+1m", MINUTE}, {"+1h", HOUR}, {"+1d", DAY}};
    _text = &addChild(labelWithText(textOf(_value)));
    rt::Group& steps = addChild(layoutGroupWithLayout(rt::Arrangement::Horizontal, GAP / 2));
    for (const auto& [label, step] : STEPS)
        steps.addChild(
            buttonWithLabelAndCallback(scope(), label, [this, step = step] { setValue(_value + step); }));
}

void DateTimeSpinner::setValue(rt::Milliseconds value) {
    value = std::max(value, _minimum);
    if (std::exchange(_value, value) == value) return;
    _text->setText(textOf(_value));
    send(rt::CHANGE);
}

std::string DateTimeSpinner::textOf(rt::Milliseconds moment) {
    const std::time_t seconds = moment / 1000;
    std::tm local{};
    char text[64] = {};
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", localtime_r(&seconds, &local));
    return text;
}

}  // namespace game
