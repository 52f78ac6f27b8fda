#pragma once
#include "runtime/core/Object.h"

namespace game {

// Stars come from the score on every level, never from the attempt that won it.
class FirstTryWinManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "FirstTryWinManager";

    bool enabledOnLevel(int /*levelId*/) const { return false; }
    int getLevelAttemptFinalValue(int /*levelId*/, int attemptOffset = 0) const { return attemptOffset; }
    int getStarsByWinAttempt(int attempt) const { return attempt <= 0 ? 0 : attempt <= 2 ? 4 - attempt : 1; }
};

}  // namespace game
