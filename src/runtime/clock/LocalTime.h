#pragma once
#include "runtime/clock/TimeSource.h"

namespace rt {

// The moment when local clocks show `hour`, `daysFromToday` days from today. Allows for summer time.
Milliseconds localTime(const TimeSource&, int daysFromToday, int hour);

}  // namespace rt
