#include "board/pieces/managers/ConveyorBeltManager.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr double BELTS_AFTER_SPRINGS = 0.49;

}  // namespace

ConveyorBeltManager::ConveyorBeltManager(Board& board)
    : MovementTileManager(
          board, {GameObjectType::CONVEYOR_BELT, "conveyor_belt_wrap_start", "conveyor_belt_wrap_end"}) {}

bool ConveyorBeltManager::doPostMoveEffect() {
    if (!board().usesLayer(TRACK_LAYER)) return false;
    const Moves tracks = prepareTargets();
    const auto launches = [&](int layer) {
        return std::ranges::any_of(movesOnLayer(tracks, layer), &MoveTileObject::thrown);
    };
    const bool launched = std::ranges::any_of(GameObjectType::LAYERS_TO_MOVE, launches);
    if (launched) board().show(0, happened::Sound{"hm_sfx_spring_launch"});

    bool moved = false;
    for (const int layer : GameObjectType::LAYERS_TO_MOVE) {
        const Moves moves = movesOnLayer(tracks, layer);
        doEffect(moves, layer, launched ? BELTS_AFTER_SPRINGS : 0);
        moved |= !moves.empty();
    }
    return moved;
}

// Where each tile leads. The springs come first, and so have the right of way.
ConveyorBeltManager::Moves ConveyorBeltManager::prepareTargets() const {
    Moves tracks;
    for (const GameObject* spring : tilesOfType(GameObjectType::SPRING))
        if (const std::optional<Cell> to =
                findTrackUnder(GameObjectType::SPRING_TARGET, spring->data().asInt()))
            tracks.push_back({spring->cell(), *to, spring->cell().stepsTo(*to) > 1});
    for (const GameObject* belt : tilesOfType(GameObjectType::CONVEYOR_BELT))
        if (const std::optional<Cell> to = destinationOf(*belt)) tracks.push_back({belt->cell(), *to, false});
    return tracks;
}

// The moves that have something to carry and a free cell to carry it to.
ConveyorBeltManager::Moves ConveyorBeltManager::movesOnLayer(const Moves& tracks, int layer) const {
    Moves moves;
    std::bitset<KEY_COUNT> leaving;
    std::bitset<KEY_COUNT> claimed;
    for (const MoveTileObject& move : tracks) {
        const GameObject* piece = board().getObject(move.from, layer);
        if (!piece || !canRide(*piece) || claimed[move.to.key()] || board().isHole(move.to)) continue;
        leaving.set(move.from.key());
        claimed.set(move.to.key());
        moves.push_back(move);
    }

    const auto isJammed = [&](const MoveTileObject& move) {
        return board().getObject(move.to, layer) && !leaving[move.to.key()];
    };
    for (auto jammed = std::ranges::find_if(moves, isJammed); jammed != moves.end();
         jammed = std::ranges::find_if(moves, isJammed)) {
        leaving.reset(jammed->from.key());
        *jammed = moves.back();
        moves.pop_back();
    }
    return moves;
}

void ConveyorBeltManager::doEffect(const Moves& moves, int layer, double beltsStart) {
    ObjectList riders;
    for (const MoveTileObject& move : moves) riders.push_back(board().getObject(move.from, layer));
    for (int i = 0; i < moves.size(); ++i) {
        const MoveTileObject& move = moves[i];
        if (move.thrown) {
            board().getObject(move.from, TRACK_LAYER)->showChange();
            ObjectBreakerUtil::moveObjectTo(*riders[i], move.to, 0, Motion::Thrown);
        } else {
            carry(*riders[i], move.to, beltsStart);
        }
    }
}

}  // namespace game
