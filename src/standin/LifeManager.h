#pragma once
#include "runtime/core/Object.h"

namespace game {

// Hearts that never run out.
class LifeManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "LifeManager";

    void init(int maxLife, int /*maxLifeReward*/, int /*replenishSeconds*/) { _maxLife = maxLife; }

    int life() const { return _maxLife; }
    int maxLife() const { return _maxLife; }
    int secondsToNextLife() const { return 0; }

private:
    int _maxLife = 0;
};

}  // namespace game
