#include "board/session/SpawnManager.h"

#include "board/session/Board.h"

namespace game {

SpawnManager::SpawnManager(Board& board) : _board(board) {
    _queue.reserve(2 * MAX_CELLS);
}

void SpawnManager::enqueueObject(const CreateData& piece, const Arrival& arrival) {
    _queue.push_back({piece, arrival});
}

bool SpawnManager::spawnObjects() {
    bool added = false;
    for (std::size_t i = 0; i < _queue.size(); ++i) added |= spawn(Entry(_queue[i]));
    _queue.clear();
    return added;
}

bool SpawnManager::spawn(const Entry& entry) {
    const Cell cell = entry.piece.cell;
    const GameObject* standing = _board.getObject(cell);
    if (!_board.contains(cell) || (standing && standing->is(GameObjectType::PATH_CHARACTER))) return false;

    GameObject& piece = _board.factory().createModel(entry.piece);
    if (GameObject* occupant = _board.getObject(cell, piece.boardLayer())) _board.removeObject(*occupant);
    _board.addObject(piece, entry.arrival);
    return true;
}

}  // namespace game
