#pragma once
#include "runtime/clock/TimeSource.h"

namespace rt {

// When the clocks here will show that hour, so many days from today. Not every day has 24 hours.
Milliseconds localTime(const TimeSource&, int daysFromToday, int hour);

}  // namespace rt
