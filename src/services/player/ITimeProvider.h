#pragma once
#include "runtime/clock/TimeSource.h"

namespace game {

// The clock for a countdown: the server's or the device's.
class ITimeProvider {
public:
    virtual rt::Milliseconds getTime() const = 0;

protected:
    ~ITimeProvider() = default;
};

}  // namespace game
