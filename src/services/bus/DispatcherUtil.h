#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/core/EventDispatcher.h"

namespace game::DispatcherUtil {

// Sends the name, unless it was sent this way less than `window` ago, on any dispatcher: twenty pieces that
// land together send it once.
void dispatchOnceWithin(rt::EventDispatcher&, rt::Name, rt::Milliseconds window = 1);
void reset();

}  // namespace game::DispatcherUtil
