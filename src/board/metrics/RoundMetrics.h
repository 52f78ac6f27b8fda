#pragma once
#include "board/metrics/FPSTracking.h"
#include "board/metrics/TimeTracking.h"
#include "board/stage/BoardListener.h"

#include <vector>

namespace rt {
class Value;
}

namespace game {

class Board;

// Measures one attempt for the analytics: frames, the time spent thinking and watching, and what each move
// did.
class RoundMetrics : private BoardListener {
public:
    explicit RoundMetrics(Board&);

    void onFrame(double seconds);  // in real time
    rt::Value report();            // the board's fields of the round-end report

    const std::vector<int>& explosions() const { return _explosions; }
    const std::vector<int>& progressionArray() const { return _progression; }

private:
    struct ProgressAtOOM {
        std::vector<int> goals;
        int triggerMove;
    };

    void onRoundStart() override;
    void onMoveCounted() override;
    void onCountExplosion(const GameObject&) override;
    void onFinalizeMove() override;
    void onBoardReady() override;
    void onUndoMove() override;
    void onBeforeFailGame() override;

    int completionPercentage() const;
    void reportCounters(rt::Value&) const;
    void reportSamples(rt::Value&) const;
    void reportGoals(rt::Value&) const;

    Board& _board;
    FPSTracking _frames;
    TimeTracking _time;
    double _roundSeconds = 0;
    bool _inMove = false;
    bool _watching = false;
    std::vector<int> _explosions;
    std::vector<int> _progression;
    std::vector<ProgressAtOOM> _oOMProgress;
};

}  // namespace game
