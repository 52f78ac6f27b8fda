#pragma once
#include "ui/boardview/sprites/GameSprite.h"

#include <unordered_map>

namespace game {

// The picture of a board: its tiles and frame, and a sprite for each piece in a container for each layer.
// The pivot is the board's middle. Nothing moves here; GameView adds the animations.
class AbstractGameView : public rt::Container {
public:
    explicit AbstractGameView(const Board& board) : _board(board) {}

    const Board& board() const { return _board; }
    rt::Point centreOf(Cell) const;
    Cell cellAtGlobal(rt::Point) const;

    void init();  // draws the board as it is now
    virtual void clear();

    GameSprite* spriteOf(ObjectId) const;  // null for a hole, and for a piece that has left
    GameSprite* spriteAt(Cell, int layer = Layer::PIECES) const;
    const std::unordered_map<ObjectId, rt::Ref<GameSprite>>& sprites() const { return _sprites; }
    rt::Ref<rt::Container> cloneSprite(const PieceLook&) const;

    GameSprite* addObject(const PieceLook&);  // behind the others of its layer
    void removeObject(ObjectId);
    rt::Ref<GameSprite> releaseObject(ObjectId);  // the sprite stays on the display, for its exit

    rt::Container& layerContainer() const { return *_layerContainer; }
    rt::Container& layer(int id) const;
    rt::Container& coordinateContainer() const { return *_coordinateContainer; }

    rt::DisplayObject* hitTest(rt::Point local) override;  // the view itself, on every playable cell

protected:
    void build() override;
    rt::Container& table() const { return *_table; }  // holds tiles and pieces, so that both shake together

private:
    GameSprite* createSprite(const PieceLook&);

    const Board& _board;
    rt::Container* _table = nullptr;
    rt::Container* _coordinateContainer = nullptr;
    rt::Container* _tileContainer = nullptr;
    rt::Container* _layerContainer = nullptr;
    std::unordered_map<ObjectId, rt::Ref<GameSprite>> _sprites;
};

}  // namespace game
