#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/core/EventDispatcher.h"

namespace game::DispatcherUtil {

// Sends the message, but only once in each `window`, even if the dispatchers differ. So twenty pieces that
// land together send it only once.
void dispatchOnceWithin(rt::EventDispatcher&, rt::Name, rt::Milliseconds window = 1);
void reset();

}  // namespace game::DispatcherUtil
