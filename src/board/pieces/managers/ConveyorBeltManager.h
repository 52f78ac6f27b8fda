#pragma once
#include "board/pieces/managers/MovementTileManager.h"

namespace game {

// After every move the belts carry what lies on them one tile on, and the springs throw it to their targets.
// Nothing is ever lost on the way: where a cell does not become free, the belt behind it stands still.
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
