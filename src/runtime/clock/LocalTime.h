#pragma once
#include "runtime/clock/TimeSource.h"

namespace rt {

// The moment at which local clocks show that hour, that many days from today. Not every day has 24 hours.
Milliseconds localTime(const TimeSource&, int daysFromToday, int hour);

}  // namespace rt
