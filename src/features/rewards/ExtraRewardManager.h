// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// No extra reward is due.
class ExtraRewardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "ExtraRewardManager";
};

}  // namespace game
