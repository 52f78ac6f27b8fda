// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// No wheel multiplies a score.
class BonusMultSpinner : public rt::Object {
public:
    static constexpr rt::Name NAME = "BonusMultSpinner";
    int oldScore = 0;
};

}  // namespace game
