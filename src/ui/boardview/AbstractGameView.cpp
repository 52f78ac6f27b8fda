#include "ui/boardview/AbstractGameView.h"

#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "services/bus/BoardEventType.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/TilesBuilder.h"
#include "ui/boardview/sprites/GameSpriteMap.h"

namespace game {

void AbstractGameView::build() {
    Container::build();
    _table = &add<rt::Container>();
    _coordinateContainer = &_table->add<rt::Container>();
    _tileContainer = &_table->add<rt::Container>();
    _layerContainer = &_table->add<rt::Container>();
    _layerContainer->setName("tile_container");
    for (int id = 0; id < GameObjectType::NUM_OF_LAYER; ++id) _layerContainer->add<rt::Container>();
}

rt::Point AbstractGameView::centreOf(Cell cell) const {
    return game::centreOf(cell, _board);
}

Cell AbstractGameView::cellAtGlobal(rt::Point global) const {
    return cellAt(globalToLocal(global), _board);
}

rt::Container& AbstractGameView::layer(int id) const {
    return static_cast<rt::Container&>(_layerContainer->childAt(id));
}

// Adds the bottom row first and each further row behind it, so lower rows are drawn over higher ones.
void AbstractGameView::init() {
    clear();
    if (!_board.hasLevel()) return _tileContainer->removeChildren();
    _board.forEachObject([this](const GameObject& object) { createSprite(object.look()); });
    // After a round the board is empty. Even its holes are gone, because they are pieces too. New tiles would
    // cover the places of these holes, so the old tiles stay.
    if (_sprites.empty() && !_board.options().editor) return;
    setPivot(areaOf(_board).center());
    _tileContainer->removeChildren();
    _tileContainer->addChild(TilesBuilder(_board).buildTiles());
}

void AbstractGameView::clear() {
    _sprites.clear();
    _coordinateContainer->removeChildren();
    for (int id = 0; id < GameObjectType::NUM_OF_LAYER; ++id) layer(id).removeChildren();
}

GameSprite* AbstractGameView::spriteOf(ObjectId id) const {
    const auto found = _sprites.find(id);
    return found == _sprites.end() ? nullptr : found->second.get();
}

GameSprite* AbstractGameView::spriteAt(Cell cell, int layer) const {
    const GameObject* object = _board.getObject(cell, layer);
    return object ? spriteOf(object->id()) : nullptr;
}

rt::Ref<rt::Container> AbstractGameView::cloneSprite(const PieceLook& piece) const {
    return GameSpriteMap::createSprite(piece, _board)->cloneSprite();
}

GameSprite* AbstractGameView::addObject(const PieceLook& piece) {
    removeObject(piece.id);
    GameSprite* sprite = createSprite(piece);
    bus().send(BoardEventType::OBJECT_ADDED, piece.id);
    return sprite;
}

GameSprite* AbstractGameView::createSprite(const PieceLook& piece) {
    if (piece.components & bitOf(ComponentType::EMPTY)) return nullptr;
    const auto sprite = GameSpriteMap::createSprite(piece, _board);
    layer(sprite->boardLayer()).addChildAt(sprite, 0);
    if (const auto front = sprite->front()) layer(sprite->frontLayer()).addChild(front);
    _sprites[piece.id] = sprite;
    return sprite.get();
}

void AbstractGameView::removeObject(ObjectId id) {
    if (const auto sprite = releaseObject(id)) sprite->removeFromParent();
}

rt::Ref<GameSprite> AbstractGameView::releaseObject(ObjectId id) {
    auto entry = _sprites.extract(id);
    if (!entry) return nullptr;
    rt::stopTweens(*entry.mapped());  // or a delayed tween would begin later and stop the exit animation
    return std::move(entry.mapped());
}

rt::DisplayObject* AbstractGameView::hitTest(rt::Point local) {
    return _board.hasLevel() && isPlayable(cellAt(local, _board), _board) ? this : nullptr;
}

}  // namespace game
