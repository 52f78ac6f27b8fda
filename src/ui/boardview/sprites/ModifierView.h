#pragma once
#include "board/model/PieceLook.h"
#include "runtime/display/Container.h"

namespace game {

// What lies over a piece: a cage with its clock, chocolate, a leaf, or the door of a chamber. It is first
// drawn at rest; only `arrive` and `show` start animations.
class ModifierView : public rt::Container {
public:
    static rt::Ref<ModifierView> createView(const PieceLook&);  // null if there is nothing to see

    virtual void arrive() {}                // the modifier has just been added to the piece
    virtual void show(const PieceLook&) {}  // a clock or a door may have changed

    // The part that lies under the piece, or null.
    rt::Ref<rt::DisplayObject> background() const { return _background; }

protected:
    rt::Ref<rt::DisplayObject> _background;
};

}  // namespace game
