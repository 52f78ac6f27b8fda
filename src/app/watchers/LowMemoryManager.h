#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"

namespace game {

// When the device runs short of memory the game draws less, for the rest of the run.
class LowMemoryManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "LowMemoryManager";

    void registerWarningEvent();
    void onLowMemoryWarning();  // acts at most once a minute, and not in the first minute

private:
    rt::Milliseconds _lastCleanup = 0;
};

}  // namespace game
