#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/core/EventDispatcher.h"

namespace game::DispatcherUtil {

// Drops the name if it went out this way, on any dispatcher, less than `window` ago: twenty pieces that land
// together say so once.
void dispatchOnceWithin(rt::EventDispatcher&, rt::Name, rt::Milliseconds window = 1);
void reset();

}  // namespace game::DispatcherUtil
