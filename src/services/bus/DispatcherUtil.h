#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/core/EventDispatcher.h"

namespace game::DispatcherUtil {

// Sends the message, unless any dispatcher has sent it through this function within the last `window`. So
// when twenty pieces land together, it is sent once.
void dispatchOnceWithin(rt::EventDispatcher&, rt::Name, rt::Milliseconds window = 1);
void reset();

}  // namespace game::DispatcherUtil
