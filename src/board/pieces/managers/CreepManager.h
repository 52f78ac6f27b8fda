#pragma once
#include "board/model/GameObject.h"
#include "board/session/SpecialObjectManager.h"

namespace game {

// After every move, each kind of creep turns one fruit beside it into creep, unless the move has broken creep
// of that kind.
class CreepManager : public SpecialObjectManager {
public:
    explicit CreepManager(Board& board) : _board(board) {}
    static CreepManager& of(Board&);

    void reset() override { _brokenKinds.clear(); }
    Recollection remember() override {
        return [this, broken = _brokenKinds] { _brokenKinds = broken; };
    }
    void setBroken(GameObject&);
    bool doPostMoveEffect() override;

private:
    using Kinds = FixedList<rt::Name, 16>;

    ObjectList spawnersOf(rt::Name kind) const;
    bool grow(rt::Name kind);
    bool isOpen(Cell, Direction side) const;

    Board& _board;
    Kinds _brokenKinds;
};

}  // namespace game
