#include "board/pieces/managers/CreepManager.h"

#include "board/session/GameController.h"

namespace game {
namespace {

bool isSpawner(const GameObject& piece) {
    return piece.hasComponentOfType(ComponentType::CREEP) && !piece.state.creepBroken;
}

rt::Name kindOf(const GameObject& spawner) {
    return spawner.settings().creep.spawnType;
}

}  // namespace

CreepManager& CreepManager::of(Board& board) {
    return static_cast<CreepManager&>(*board.controller().getSpecialObjectManager(CREEP));
}

// The first hit on a piece of creep keeps its kind from growing after this move. Later hits on the same piece
// do not, and neither do hits on the cup that the creep comes from.
void CreepManager::setBroken(GameObject& piece) {
    if (!isSpawner(piece) || !piece.is(kindOf(piece))) return;
    piece.state.creepBroken = true;
    _brokenKinds.pushIfAbsent(piece.type());
}

bool CreepManager::doPostMoveEffect() {
    if (!_board.mayHave(ComponentType::CREEP)) return false;
    Kinds kinds;
    _board.forEachObject([&](const GameObject& piece) {
        if (isSpawner(piece) && _board.config().anyDefinitionOf(kindOf(piece)))
            kinds.pushIfAbsent(kindOf(piece));
    });
    bool grown = false;
    for (const rt::Name kind : kinds)
        if (!_brokenKinds.contains(kind)) grown |= grow(kind);
    _brokenKinds.clear();
    return grown;
}

ObjectList CreepManager::spawnersOf(rt::Name kind) const {
    ObjectList spawners;
    _board.forEachObject([&](GameObject& piece) {
        const bool spreads =
            isSpawner(piece) && kindOf(piece) == kind && !piece.hasModifier(ModifierType::CAGE);
        if (spreads && !spawners.full()) spawners.push_back(&piece);
    });
    return spawners;
}

bool CreepManager::grow(rt::Name kind) {
    ObjectList spawners = spawnersOf(kind);
    _board.random().shuffle(spawners);
    for (const GameObject* spawner : spawners) {
        FixedList<GameObject*, SIDES.size()> fruit;
        for (const Direction side : SIDES) {
            GameObject* neighbor = _board.getObject(spawner->cell().towards(side));
            if (!neighbor || !neighbor->is(GameObjectType::MATCH_OBJECT) || neighbor->hasModifier()) continue;
            if (isOpen(spawner->cell(), side) && isOpen(neighbor->cell(), getOpposite(side)))
                fruit.push_back(neighbor);
        }
        if (fruit.empty()) continue;
        GameObject& taken = *_board.random().pick(fruit);
        GameObject& creep = _board.factory().createModel({.type = kind, .cell = taken.cell()});
        _board.morphObject(taken, creep, MorphEffect::Appear);
        return true;
    }
    return false;
}

bool CreepManager::isOpen(Cell cell, Direction side) const {
    const GameObject* wall = _board.getObject(cell, Layer::WALLS);
    return !wall || wall->is(GameObjectType::VINE_PATH) || !wall->hasWallOn(side);
}

}  // namespace game
