#pragma once
#include "runtime/clock/TimeSource.h"

namespace game {

// The device's clock. Tests use one of their own.
class ITimeProvider {
public:
    virtual rt::Milliseconds getTime() const = 0;

protected:
    ~ITimeProvider() = default;
};

}  // namespace game
