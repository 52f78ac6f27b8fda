// The components of a piece that only say how it looks and sounds
//
// The rules keep no more of them than a bit in the piece's mask, and never visit them. They live with the
// piece's sprite instead, which makes and ends them as that mask changes, and calls their hooks when the eye
// is to see the hit or the move. So none of them knows a delay, and a game without a picture has none of
// them.
#pragma once
#include "board/model/PieceLook.h"
#include "runtime/core/Object.h"

namespace game {

class GameSprite;

class ViewComponent : public rt::Object {
public:
    // Null for a type that the rules handle.
    static rt::Ref<ViewComponent> create(ComponentType, GameSprite&);

    ViewComponent(ComponentType type, GameSprite& view, PieceData record)
        : _view(view), _record(record), _type(type) {}

    ComponentType type() const { return _type; }
    bool active() const { return _active; }
    void setActive(bool);

    virtual void initView() {}   // the sprite has been drawn, for the first time or again
    virtual void enterPlay() {}  // it has been put on a board in play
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
