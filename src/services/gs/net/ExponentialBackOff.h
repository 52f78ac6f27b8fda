#pragma once
#include "services/gs/core/SystemServices.h"

#include <algorithm>

namespace game::gs {

// Growing delays between retries, in milliseconds. A random spread keeps players from retrying all at once.
class ExponentialBackOff {
public:
    static constexpr int DEFAULT_INITIAL_BACK_OFF = 10'000;
    static constexpr int DEFAULT_MAX_BACK_OFF = 300'000;
    static constexpr double DEFAULT_RANDOMIZATION_FACTOR = 0.5;
    static constexpr double DEFAULT_MULTIPLIER = 2;

    explicit ExponentialBackOff(SystemServices& system, int initial = DEFAULT_INITIAL_BACK_OFF,
                                int most = DEFAULT_MAX_BACK_OFF, double spread = DEFAULT_RANDOMIZATION_FACTOR,
                                double multiplier = DEFAULT_MULTIPLIER)
        : _system(system), _initial(initial), _most(most), _spread(spread), _multiplier(multiplier) {}

    int nextBackOff() {
        const int delay =
            _system.randomInt(capped(_current * (1 - _spread)), capped(_current * (1 + _spread)));
        _current = capped(_current * _multiplier);
        return delay;
    }
    void reset() { _current = _initial; }

private:
    int capped(double delay) const { return int(std::min<double>(delay, _most)); }

    SystemServices& _system;
    const int _initial, _most;
    const double _spread, _multiplier;
    int _current = _initial;
};

}  // namespace game::gs
