#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/core/EventDispatcher.h"

namespace game::DispatcherUtil {

// Sends the message, unless this function has sent it less than `window` ago, on any dispatcher. So twenty
// pieces that land together send it only once.
void dispatchOnceWithin(rt::EventDispatcher&, rt::Name, rt::Milliseconds window = 1);
void reset();

}  // namespace game::DispatcherUtil
