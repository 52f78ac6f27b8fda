// The components of a piece that only affect how it looks and sounds
//
// The rules know each of these components only as a bit in the piece's mask. The components themselves
// belong to the piece's sprite, which creates and ends them as that mask changes, and calls their hooks when
// the player sees the hit or the move. So components need no delays, and a game without graphics has no
// components.
#pragma once
#include "board/model/PieceLook.h"
#include "runtime/core/Object.h"

namespace game {

class GameSprite;

class ViewComponent : public rt::Object {
public:
    // Null for a type that only concerns the rules.
    static rt::Ref<ViewComponent> create(ComponentType, GameSprite&);

    ViewComponent(ComponentType type, GameSprite& view, PieceData record)
        : _view(view), _record(record), _type(type) {}

    ComponentType type() const { return _type; }
    bool active() const { return _active; }
    void setActive(bool);

    virtual void initView() {}   // the sprite has been drawn, for the first time or again
    virtual void enterPlay() {}  // the piece has appeared in a game; not called in the editor
    virtual void explode(int /*explodeCount*/) {}
    virtual void onExplode() {}  // something broke beside the piece or in its cell
    virtual void postMoveFX() {}

protected:
    virtual void activeChanged() {}
    const PieceLook& piece() const;
    static PieceData entryFor(PieceData byHitCount, int explodeCount);  // picks from {"0": ..., "1": ...}

    GameSprite& _view;  // owns this component
    PieceData _record;

private:
    ComponentType _type;
    bool _active = true;
};

}  // namespace game
