#include "board/session/SpawnManager.h"

#include "board/session/Board.h"

namespace game {
namespace {

constexpr int BUSHES = GameObjectType::getLayerIdFromType(GameObjectType::BUSH_BLOCKER);

// Fruit that a new piece may replace without a loss for the player.
bool isPlainFruit(const GameObject& piece) {
    return piece.is(GameObjectType::MATCH_OBJECT) && !piece.hasModifier() &&
           !piece.hasComponentOfType(ComponentType::MOLECULE) &&
           !piece.hasComponentOfType(ComponentType::BREAKER);
}

}  // namespace

SpawnManager::SpawnManager(Board& board) : _board(board) {
    _queue.reserve(2 * MAX_CELLS);
}

void SpawnManager::enqueueObject(const CreateData& piece, const Arrival& arrival) {
    const GameObjectDef* kind = _board.config().anyDefinitionOf(piece.type);
    if (!kind) return;
    const GameObject* target = _board.getObject(piece.cell, kind->boardLayer);
    _queue.push_back({piece, arrival, kind->boardLayer, target ? target->id() : ObjectId()});
}

bool SpawnManager::spawnObjects() {
    bool added = false;
    for (std::size_t i = 0; i < _queue.size(); ++i) added |= spawn(Entry(_queue[i]));
    _queue.clear();
    return added;
}

bool SpawnManager::spawn(Entry entry) {
    const std::optional<Cell> cell = findLandingCell(entry);
    if (!cell) return false;
    entry.piece.cell = *cell;
    GameObject& piece = _board.factory().createModel(entry.piece);
    if (GameObject* occupant = _board.getObject(*cell, entry.layer)) _board.removeObject(*occupant);
    _board.addObject(piece, entry.arrival);
    return true;
}

// By now, the match may have left a special piece in the cell, or a piece that must stay may have fallen in.
std::optional<Cell> SpawnManager::findLandingCell(const Entry& entry) const {
    const Cell aim = entry.piece.cell;
    const GameObject* standing = _board.getObject(aim);
    if (!_board.contains(aim) || (standing && standing->is(GameObjectType::PATH_CHARACTER)))
        return std::nullopt;
    const GameObject* occupant = _board.getObject(aim, entry.layer);
    if (!occupant || occupant->id() == entry.target || isPlainFruit(*occupant)) return aim;

    // The new piece replaces the nearest plain fruit. It never goes to an empty cell elsewhere, because
    // another piece may be about to appear there, such as the one out of a surprise box.
    const GameObject* nearest = nullptr;
    for (const GameObject* piece : _board.objects())
        if (isPlainFruit(*piece) && !isCovered(piece->cell(), entry.layer))
            if (!nearest || piece->cell().distanceTo(aim) < nearest->cell().distanceTo(aim)) nearest = piece;
    return nearest ? std::optional(nearest->cell()) : std::nullopt;
}

bool SpawnManager::isCovered(Cell cell, int layer) const {
    return _board.getObject(cell, BUSHES) || (layer != Layer::PIECES && _board.getObject(cell, layer));
}

}  // namespace game
