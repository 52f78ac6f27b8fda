#pragma once
#include "data/Value.h"
#include "runtime/clock/TimeSource.h"

namespace game {

// A booster that is free until `expirationTime`, by the device's clock.
struct UnlimitedBooster {
    UnlimitedBooster() = default;
    UnlimitedBooster(std::string_view name, rt::Milliseconds start, rt::Milliseconds expiration,
                     bool isActive = false);

    void calculateInternalTime();
    rt::Value convertToObject() const;  // as it is saved

    std::string name;
    rt::Milliseconds startTime = 0, expirationTime = 0;
    rt::Milliseconds internalTimer = 0;  // time left
    bool activated = false;
};

// Tells the screens how long a booster still runs.
namespace UnlimitedBoosterView {

void updatePreLevelInfiniteBoosterTime(const UnlimitedBooster&);   // "2h"
void updateInventoryInfiniteBoosterTime(const UnlimitedBooster&);  // "Unlimited for 2h 5m 0s"
void removeInfiniteBoosterFromPreLevel(std::string_view boosterName);
void removeInfiniteBoosterFromInventory(std::string_view boosterName);

}  // namespace UnlimitedBoosterView

}  // namespace game
