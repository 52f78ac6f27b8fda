// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// There is no daily bonus.
class DailyBonusManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "DailyBonusManager";
    void tryRefresh() {}
    // The calendar is off, `canShowDailyBonus`, and `isBonusReady` for the unlocked level.
    bool isDue() const { return due; }

    bool due = false;  // for a test
};

}  // namespace game
