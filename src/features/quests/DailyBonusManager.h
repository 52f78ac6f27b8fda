// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// There is no daily bonus.
class DailyBonusManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "DailyBonusManager";
    void tryRefresh() {}
};

}  // namespace game
