// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// The cellar stays locked.
class HeistManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "HeistManager";

    bool isHeistActive() const { return false; }
};

}  // namespace game
