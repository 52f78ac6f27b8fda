#include "board/metrics/FPSTracking.h"

#include <algorithm>

namespace game {

void FPSTrackingSampler::startSampling() {
    _isSampling = true;
    _elapsed = 0;
    _frameCount = 0;
}

void FPSTrackingSampler::onFrame(double seconds) {
    if (!_isSampling) return;
    ++_frameCount;
    _elapsed += seconds;
    if (_elapsed < SAMPLE_TICK_TIME) return;
    addSample(_frameCount / _elapsed);
    startSampling();
}

void FPSTrackingSampler::addSample(double framesPerSecond) {
    _minimumFrameSample =
        _currentTick == 0 ? framesPerSecond : std::min(_minimumFrameSample, framesPerSecond);
    ++_currentTick;
    _currentAverage += (framesPerSecond - _currentAverage) / _currentTick;
}

double FPSTracking::currentAverage() const {
    const FPSTrackingSampler &thinking = fPSThinkingTracking, &matching = fPSMatchingTracking;
    const int samples = thinking.currentTick() + matching.currentTick();
    if (samples == 0) return 0;
    return (thinking.currentAverage() * thinking.currentTick() +
            matching.currentAverage() * matching.currentTick()) /
           samples;
}

double FPSTracking::minimumFrameSample() const {
    if (fPSThinkingTracking.currentTick() == 0) return fPSMatchingTracking.minimumFrameSample();
    if (fPSMatchingTracking.currentTick() == 0) return fPSThinkingTracking.minimumFrameSample();
    return std::min(fPSThinkingTracking.minimumFrameSample(), fPSMatchingTracking.minimumFrameSample());
}

}  // namespace game
