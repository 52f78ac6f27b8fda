#pragma once
#include "runtime/clock/TimeSource.h"

#include <vector>

namespace game {

std::vector<rt::Milliseconds>
freeBoxTimes();  // when each shelf that gives free boxes has its next, in the store's order

}  // namespace game
