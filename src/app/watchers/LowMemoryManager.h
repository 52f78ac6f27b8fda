#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"

namespace game {

// When the device runs short of memory the game draws less, for the rest of the run.
class LowMemoryManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "LowMemoryManager";

    void registerWarningEvent();
    void onLowMemoryWarning();  // acts once a minute at most, and not in the first

private:
    rt::Milliseconds _lastCleanup = 0;
};

}  // namespace game
