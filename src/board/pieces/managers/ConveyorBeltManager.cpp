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

// The moves that are possible in this layer. A full loop always turns, even if another track leads into it.
// Any other piece moves only if its new cell is or becomes free, and no other piece has taken that cell.
ConveyorBeltManager::Moves ConveyorBeltManager::movesOnLayer(const Moves& tracks, int layer) const {
    Moves waiting;
    for (const MoveTileObject& move : tracks) {
        const GameObject* piece = board().getObject(move.from, layer);
        if (piece && canRide(*piece) && !board().isHole(move.to)) waiting.push_back(move);
    }

    Moves moves;
    std::bitset<KEY_COUNT> leaving;
    std::bitset<KEY_COUNT> claimed;
    const auto admit = [&](const MoveTileObject& move) {
        leaving.set(move.from.key());
        claimed.set(move.to.key());
        moves.push_back(move);
    };
    const auto hasRoom = [&](const MoveTileObject& move) {
        const bool becomesFree = leaving[move.to.key()] || !board().getObject(move.to, layer);
        return becomesFree && !claimed[move.to.key()] && !leaving[move.from.key()];
    };
    for (const MoveTileObject& move : waiting)
        if (isInLoop(move, waiting)) admit(move);
    for (const MoveTileObject* next; (next = std::ranges::find_if(waiting, hasRoom)) != waiting.end();)
        admit(*next);
    return moves;
}

bool ConveyorBeltManager::isInLoop(const MoveTileObject& first, const Moves& moves) {
    const MoveTileObject* move = &first;
    for (int steps = 0; steps < moves.size() && move != moves.end(); ++steps) {
        if (move->to == first.from) return true;
        move = std::ranges::find(moves, move->to, &MoveTileObject::from);
    }
    return false;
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
