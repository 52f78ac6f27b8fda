#pragma once
#include "data/Log.h"
#include "services/device/bridge/NativeLibrary.h"

namespace game {

// For what the game can do without: a native function that fails is logged, and the answer is false.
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
