// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// The calendar has no days.
class DailyLoginManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "DailyLoginManager";
    void claimReward() { ++daysClaimed; }
    bool enabled() const { return false; }
    bool canShowMapBadge(double /*now*/) const { return false; }

    int daysClaimed = 0;  // for a test
};

}  // namespace game
