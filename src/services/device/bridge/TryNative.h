#pragma once
#include "data/Log.h"
#include "services/device/bridge/NativeLibrary.h"

namespace game {

// For optional native calls: if the call fails, that is logged, and the function returns false.
bool tryNative(const auto& action) {
    try {
        action();
        return true;
    } catch (const NativeError& error) {
        rt::getLogger("Extensions").warn("%s", error.what());
        return false;
    }
}

}  // namespace game
