#include "board/session/ClickSelectorController.h"

#include "board/session/GameController.h"

namespace game {

ClickSelectorController::ClickSelectorController(Board& board) : _board(board) {
    listenTo(board.bus());
}

void ClickSelectorController::select(GameObject* piece) {
    if (!piece || !piece->interactable()) return;
    const GameObject* selected = _board.find(_selectedObject);
    const Direction direction =
        selected ? getDirectionFromAdjacent(selected->cell(), piece->cell()) : Direction::NONE;
    if (direction != Direction::NONE) {
        _board.controller().swipe(selected->cell(), direction);
        return reset();  // even if the two pieces do not swap
    }
    _selectedObject = piece->id();
    if (BoardStage* stage = _board.context().stage) stage->showSelection(piece->cell());
}

void ClickSelectorController::reset() {
    BoardStage* stage = _board.context().stage;
    if (std::exchange(_selectedObject, {}) && stage) stage->showSelection(std::nullopt);
}

}  // namespace game
