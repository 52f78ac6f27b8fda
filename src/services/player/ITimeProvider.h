#pragma once
#include "runtime/clock/TimeSource.h"

namespace game {

// Whose clock a countdown goes by: the server's or the device's.
class ITimeProvider {
public:
    virtual rt::Milliseconds getTime() const = 0;

protected:
    ~ITimeProvider() = default;
};

}  // namespace game
