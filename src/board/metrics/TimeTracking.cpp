#include "board/metrics/TimeTracking.h"

#include <cmath>
#include <utility>

namespace game {

void TimeTrackingSampler::startSampling() {
    _isSampling = true;
    _elapsed = 0;
}

void TimeTrackingSampler::stopSampling() {
    if (!std::exchange(_isSampling, false)) return;
    _times.push_back(int(std::lround(_elapsed * 1000)));
    _totalTimes += _times.back();
}

void TimeTrackingSampler::forgetLast() {
    if (_times.empty()) return;
    _totalTimes -= _times.back();
    _times.pop_back();
}

}  // namespace game
