#include "board/pieces/managers/SnailMatchManager.h"

#include "board/session/GameController.h"

namespace game {

SnailMatchManager::SnailMatchManager(Board& board) : _board(board) {
    _snailObjects.reserve(SIDES.size() * MAX_CELLS);
    _vectorBreakObjects.reserve(MAX_CELLS);
}

SnailMatchManager& SnailMatchManager::of(Board& board) {
    return static_cast<SnailMatchManager&>(*board.controller().getSpecialObjectManager(SNAIL));
}

// In a reduce step, afterExplosions delivers the hits, and nothing is left for the clock. At any other time
// the clock delivers them, for example when the player combines two special pieces.
void SnailMatchManager::addSnailObject(const GameObject& part, const GameObject& source) {
    if (_board.options().editor || !part.isNearbyExplosion(source)) return;
    if (_snailObjects.empty()) _board.clock().after(0, [this] { applyExplosion(); });
    _snailObjects.push_back({part.id(), source.id()});
}

void SnailMatchManager::applyExplosion() {
    FixedList<int, MAX_CELLS> headsHit;
    const auto deliver = [&](auto&& isDue) {
        for (std::size_t i = 0; i < _snailObjects.size(); ++i) {
            GameObject* part = _board.find(_snailObjects[i].part);
            GameObject* source = _board.find(_snailObjects[i].source);
            if (part && source && part->isOnBoard() && isDue(*part)) part->onExplode(*source);
        }
    };
    for (const NearHit& hit : _snailObjects)
        if (const GameObject* part = _board.find(hit.part); part && part->is(GameObjectType::SNAIL_HEAD))
            headsHit.pushIfAbsent(part->numericId);

    deliver([](const GameObject& part) { return part.is(GameObjectType::SNAIL_HEAD); });
    deliver([&](const GameObject& part) { return !headsHit.contains(part.numericId); });
    _snailObjects.clear();
}

void SnailMatchManager::addSnailObjectFromVector(const GameObject& part) {
    if (_board.options().editor) return;
    if (std::ranges::count(_vectorBreakObjects, part.id()) == 0) _vectorBreakObjects.push_back(part.id());
}

void SnailMatchManager::forceExplode(rt::Name source) {
    for (std::size_t i = 0; i < _vectorBreakObjects.size(); ++i)
        if (GameObject* part = _board.find(_vectorBreakObjects[i])) part->explode(0, nullptr, source);
    _vectorBreakObjects.clear();
}

void SnailMatchManager::reset() {
    _snailObjects.clear();
    _vectorBreakObjects.clear();
}

}  // namespace game
