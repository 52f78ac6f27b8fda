// Where the behaviour of pieces plugs in
//
// A piece is a plain record in the board's pool. What makes it a bomb, a crate or a snail comes from three
// kinds of behaviour: the components that its definition lists, the modifier lying over it, and, for a few
// types, a class of its own. None of them has any state: there is one constant object of each for all pieces
// of all boards, and every hook is handed the piece. Settings are in the piece's definition
// (ComponentSettings), what changes is in the piece itself (ComponentState, Modifier). PieceTables.cpp lists
// all behaviours.
//
// Three hooks come after a move, in this order:
//
//   1. `doPostMoveEffect` of the managers, for creeps, belts and spinners (SpecialObjectManager.h);
//   2. `postMoveFX` of the components. Then pieces fall and match once more;
//   3. Moment::FinalizeMove, when all is settled. Nothing falls after it without `Board::resettle`.
//
// The third also comes after a swap that made no match and was reversed, and after a fall without a move. A
// hook that counts moves must therefore check that Moment::Swap came before.
#pragma once
#include "board/definitions/CreateData.h"
#include "board/definitions/GameObjectComponentType.h"

namespace game {

class Board;
class GameObject;
struct LevelRequirementDef;

// Points in a move that pieces may wait for. Pieces hear them layer by layer in key order, after the
// listeners of the board's bus. Only BoardReady reaches the pieces before the listeners, as a piece may still
// make the board settle again.
enum class Moment : std::uint8_t {
    Swap,
    Reduced,
    ReduceComplete,
    ReduceCompleteLowerPriority,
    FinalizeMove,
    BoardReady,
    Rest,  // after BoardReady, if no piece has changed the board
};

class PieceBehavior {
public:
    virtual bool listens() const { return false; }  // true: `hear` is called
    virtual void hear(GameObject&, Moment) const {}

protected:
    ~PieceBehavior() = default;
};

class AbstractGameObjectComponent : public PieceBehavior {
public:
    virtual void initializeFromData(GameObject&, const CreateData&) const {}
    virtual void setData(GameObject&, PieceData) const {}
    virtual void explode(GameObject&, GameObject* /*source*/) const {}    // the piece is hit
    virtual void onExplode(GameObject&, GameObject& /*source*/) const {}  // a hit beside it or in its cell
    virtual void postMoveFX(GameObject&) const {}
    virtual void onMoved(GameObject&, Cell /*from*/) const {}  // after setPosition, not after a fall or swap
};

class AbstractGameObjectModifier : public PieceBehavior {
public:
    // The modifier has just been laid on the piece, which has the modifier's flags by now.
    virtual void attach(GameObject&) const {}
    virtual void explode(GameObject&) const;  // takes the modifier off
    virtual void onExplode(GameObject&, GameObject& /*source*/) const {}

    virtual rt::Name getCollectGoalTarget() const { return {}; }
    virtual int getMatchMultiplier() const { return 1; }
    virtual double getScoreIncentive() const { return 0; }
    virtual double getAdjacentScoreIncentive(const LevelRequirementDef&) const { return 0; }
    virtual bool shouldShowSpriteContainerAfterSpawn() const { return false; }
};

struct Hit {
    double animationOffset = 0;
    GameObject* explodeSource = nullptr;
    rt::Name source;
};

// The steps of the explode chain, for types that override some of them. Each default is the ordinary step.
class PieceClass : public PieceBehavior {
public:
    virtual void create(GameObject&, const CreateData&) const {}  // the components are there, the data is not
    virtual void setData(GameObject&, PieceData) const {}
    virtual void onAddedToBoard(GameObject&) const {}
    virtual void explode(GameObject&, const Hit&) const;
    virtual void doExplode(GameObject&, rt::Name source) const;
    virtual void doViewExplode(GameObject&) const;
    virtual void onExplode(GameObject&, GameObject& source) const;
    virtual void onAnimationComplete(GameObject&) const {}
    virtual void dispose(GameObject&) const {}

    // `source`, a piece beside this one, has exploded. `sourceId` names what hit it, such as a rocket or a
    // booster; it is empty after a match. Not called after a hit by a special piece's line, blast or rainbow.
    virtual void onNeighborExploded(GameObject&, GameObject& source, rt::Name sourceId) const;
};

// Look-ups in the tables of PieceTables.cpp.
const AbstractGameObjectComponent* componentOfType(ComponentType);  // null for a component without rules
const AbstractGameObjectModifier& modifierOfType(ModifierType);
const PieceClass* pieceClassOfType(rt::Name type);  // null for an ordinary piece

}  // namespace game
