#pragma once

namespace game {

// Counts the frames of each whole second while it runs. All values are 0 until the first second is over.
class FPSTrackingSampler {
public:
    static constexpr double SAMPLE_TICK_TIME = 1;

    void startSampling();  // the frames since the last sample are dropped
    void stopSampling() { _isSampling = false; }
    void onFrame(double seconds);
    void addSample(double framesPerSecond);

    int currentTick() const { return _currentTick; }
    double minimumFrameSample() const { return _minimumFrameSample; }
    double currentAverage() const { return _currentAverage; }

private:
    bool _isSampling = false;
    double _elapsed = 0;
    int _frameCount = 0;
    int _currentTick = 0;
    double _minimumFrameSample = 0;
    double _currentAverage = 0;
};

struct FPSTracking {
    double currentAverage() const;
    double minimumFrameSample() const;

    FPSTrackingSampler fPSThinkingTracking;
    FPSTrackingSampler fPSMatchingTracking;
};

}  // namespace game
