// Tiles under the fruit that need a piece class of their own.
#pragma once
#include "board/model/GameObject.h"

namespace game {

// Lights up, for good, when something matchable breaks on it, and counts for an order at that moment. With
// the data 1 it is lit from the start.
class DiscoSquareObject : public PieceClass {
public:
    static bool triggered(const PieceLook& square) { return square.variant != 0; }

    void setData(GameObject& square, PieceData data) const override {
        square.state.variant = data.asInt() == 1;
    }
    void onExplode(GameObject&, GameObject& source) const override;
};

// Once in a move, when its first cascade is over, two swappers with the same number exchange all that lies on
// them.
class PieceSwapperObject : public PieceClass {
public:
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

// A buried target that goes off when it is freed. Its data is {"index": "1x2", "direction": ["column"]}.
class RocketPopObject : public PieceClass {
public:
    void setData(GameObject&, PieceData) const override;
};

}  // namespace game
