#pragma once
#include "board/model/Cell.h"
#include "board/model/ObjectId.h"
#include "board/stage/BoardListener.h"
#include "data/Random.h"

#include <optional>

namespace game {

class Board;

// Shows a good move to a player who hesitates, and repeats it while they wait.
class BoardHintHelper : private BoardListener {
public:
    static constexpr double HINT_SECONDS = 4;

    explicit BoardHintHelper(Board&);

    // For the tutorial: a forced hint shows even while hints are off.
    void setHintEnabled(bool enabled) { _hintEnabled = enabled; }
    void addForcedHint(std::optional<Cell> first, std::optional<Cell> second);  // nullopt: no change
    void removeForcedHint() { _forcedHint = {}; }

private:
    struct Pair {
        ObjectId first;
        ObjectId second;
        explicit operator bool() const { return first && second; }
    };

    void onRoundStart() override { _secondsToHint = HINT_SECONDS; }
    void onFinalizeMove() override { _secondsToHint = HINT_SECONDS; }
    void onBoardReady() override { _hintMove = {}; }
    void onShuffleComplete() override { _hintMove = {}; }
    void onUndoMove() override { _hintMove = {}; }
    void onBoardReset() override;
    void onTimePassed(double seconds) override;

    void onHint();
    bool isOnBoard(const Pair&) const;
    Pair findBestMove();
    ObjectId idAt(Cell) const;

    Board& _board;
    rt::Random _random;
    std::optional<double> _secondsToHint;
    Pair _hintMove;
    Pair _forcedHint;
    bool _hintEnabled = true;
};

}  // namespace game
