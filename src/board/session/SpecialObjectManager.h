#pragma once
#include "data/Name.h"

#include <functional>
#include <memory>

namespace game {

class Board;

using Recollection = std::function<void()>;

class IResettable {
public:
    virtual ~IResettable() = default;

    virtual void init() {}   // the level has been laid out
    virtual void reset() {}  // before the level is laid out

    // For undo: saves what the pieces do not remember. Call the result once the pieces are restored.
    virtual Recollection remember() { return {}; }
};

// Looks after all pieces of one kind between the cascades of a move.
class SpecialObjectManager : public IResettable {
public:
    static constexpr rt::Name PUMPKIN = "pumpkin";
    static constexpr rt::Name CONVEYOR_BELT = "conveyor_belt";
    static constexpr rt::Name PATH_CHASE = "path_chase";
    static constexpr rt::Name OBJECT_SPINNER = "object_spinner";
    static constexpr rt::Name CREEP = "creep";
    static constexpr rt::Name COLOR_CHANGER = "color_changer";
    static constexpr rt::Name SNAIL = "snail";
    static constexpr rt::Name ALL[]{PUMPKIN, CONVEYOR_BELT, PATH_CHASE, OBJECT_SPINNER,
                                    CREEP,   COLOR_CHANGER, SNAIL};

    // Changes the board at once; the move goes on when the stage has shown the changes. Returns whether there
    // were any. The path chase takes only one step, so it is called again until it returns false.
    virtual bool doPostMoveEffect() { return false; }

    // Called in each reduce step, after the explosions and before the pieces that its matches create are
    // added.
    virtual void afterExplosions() {}
};

// Makes the manager of a kind in SpecialObjectManager::ALL; null for any other kind.
std::unique_ptr<SpecialObjectManager> createSpecialObjectManager(rt::Name kind, Board&);

}  // namespace game
