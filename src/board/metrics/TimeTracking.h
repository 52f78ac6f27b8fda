#pragma once
#include <cstdint>
#include <vector>

namespace game {

// A stopwatch that keeps one time for each run. It adds up the seconds of the frames, so it pauses while the
// game is in the background.
class TimeTrackingSampler {
public:
    void startSampling();
    void stopSampling();
    void forgetLast();
    void onFrame(double seconds) { _elapsed += seconds; }

    // In milliseconds.
    const std::vector<int>& times() const { return _times; }
    std::int64_t totalTimes() const { return _totalTimes; }
    double timesAverage() const { return _times.empty() ? 0 : double(_totalTimes) / double(_times.size()); }

private:
    bool _isSampling = false;
    double _elapsed = 0;
    std::vector<int> _times;
    std::int64_t _totalTimes = 0;
};

struct TimeTracking {
    TimeTrackingSampler timeThinkingTracking;
    TimeTrackingSampler timeMatchingTracking;
};

}  // namespace game
