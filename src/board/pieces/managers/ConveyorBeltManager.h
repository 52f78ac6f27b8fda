#pragma once
#include "board/pieces/managers/MovementTileManager.h"

namespace game {

// After every move, belts carry their pieces to the next tile, and springs throw theirs to their targets. A
// piece whose new cell does not become free stays where it is.
class ConveyorBeltManager : public MovementTileManager {
public:
    explicit ConveyorBeltManager(Board&);

    bool doPostMoveEffect() override;

private:
    struct MoveTileObject {
        Cell from;
        Cell to;
        bool thrown;
    };
    using Moves = FixedList<MoveTileObject, MAX_CELLS>;

    Moves prepareTargets() const;
    Moves movesOnLayer(const Moves&, int layer) const;
    static bool isInLoop(const MoveTileObject&, const Moves&);
    void doEffect(const Moves&, int layer, double beltsStart);
};

}  // namespace game
