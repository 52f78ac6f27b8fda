#include "board/stage/ModelClock.h"

#include "data/Log.h"

#include <algorithm>

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("Board");
constexpr int MOST_CALLS_IN_A_PASS = 100'000;

}  // namespace

void ModelClock::at(double time, ModelCall call) {
    time = std::max(time, _now);
    const auto place = std::ranges::lower_bound(_waiting, time, std::greater(), &Waiting::time);
    _waiting.insert(place, {time, call});
}

void ModelClock::runOut() {
    for (int calls = 0; !_waiting.empty() && calls < MOST_CALLS_IN_A_PASS; ++calls) {
        const Waiting next = _waiting.back();
        _waiting.pop_back();
        _now = next.time;
        next.call();
    }
    if (!_waiting.empty()) LOG.error("delayed calls keep making new ones; %zu are dropped", _waiting.size());
    reset();
}

void ModelClock::reset() {
    _waiting.clear();
    _now = 0;
}

}  // namespace game
