// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// The calendar has no days.
class DailyLoginManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "DailyLoginManager";
    void claimReward() {}
    bool enabled() const { return false; }
    bool canShowMapBadge(double /*now*/) const { return false; }
};

}  // namespace game
