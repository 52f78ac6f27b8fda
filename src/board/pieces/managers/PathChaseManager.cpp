#include "board/pieces/managers/PathChaseManager.h"

#include "board/session/GameController.h"

namespace game {

PathChaseManager::PathChaseManager(Board& board)
    : MovementTileManager(board,
                          {GameObjectType::PATH_CHASE, "path_chase_wrap_start", "path_chase_wrap_end"}) {}

PathChaseManager& PathChaseManager::of(Board& board) {
    return static_cast<PathChaseManager&>(*board.controller().getSpecialObjectManager(PATH_CHASE));
}

void PathChaseManager::reset() {
    pendingSteps = 0;
    _totalStepsTaken = 0;
    _actualStepsTaken = 0;
    _hitEnd = false;
    _walking = false;
}

Recollection PathChaseManager::remember() {
    return [this, total = _totalStepsTaken, actual = _actualStepsTaken] {
        _totalStepsTaken = total;
        _actualStepsTaken = actual;
    };
}

GameObject* PathChaseManager::pathCharacter() const {
    return board().getObjectByType(GameObjectType::PATH_CHARACTER);
}

bool PathChaseManager::doPostMoveEffect() {
    if (pendingSteps <= 0) return false;
    GameObject* character = pathCharacter();
    const std::optional<Cell> to = character ? wayAhead(*character) : std::nullopt;
    if (!to) {
        _totalStepsTaken += std::exchange(pendingSteps, 0);
        _walking = false;
        return false;
    }
    --pendingSteps;
    ++_totalStepsTaken;
    character->showChange();
    step(*character, *to);
    if (!_walking) showSettingOut(*character);
    _walking = pendingSteps > 0;
    return true;
}

std::optional<Cell> PathChaseManager::wayAhead(const GameObject& character) const {
    const GameObject* tile = board().getObject(character.cell(), TRACK_LAYER);
    if (!tile || !tile->is(GameObjectType::PATH_CHASE)) return std::nullopt;
    const std::optional<Cell> to = destinationOf(*tile);
    return to && !board().isHole(*to) ? to : std::nullopt;
}

void PathChaseManager::showSettingOut(const GameObject& character) const {
    for (const PieceData preset : character.definition().components["particle"]["on_path_move"].items())
        board().show(0, happened::Effect{preset.asName(), character.cell()});
    board().show(0, happened::Sound{.name = "hm_pathmode_sfx_isotope_move", .multiple = false});
}

void PathChaseManager::step(GameObject& character, Cell to) {
    const Cell from = character.cell();
    GameObject* front = board().getObject(to);
    if (front && front->is(GameObjectType::PATH_END)) {
        _hitEnd = true;
        pendingSteps = 0;
        front->forceExplode();
        front = board().getObject(to);
    }
    if (front && !front->movable()) {
        front->explode(0, nullptr, GameObjectType::PATH_CHARACTER);
        board().show(0, happened::Sound{"hm_pathmode_sfx_path_obstacle"});
        return;
    }
    ++_actualStepsTaken;
    carry(character, to, 0);
    if (front) carry(*front, from, 0);
}

}  // namespace game
