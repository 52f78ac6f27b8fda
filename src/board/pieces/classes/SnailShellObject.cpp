#include "board/pieces/classes/SnailShellObject.h"

#include "board/pieces/classes/SnailObject.h"
#include "board/session/Board.h"

namespace game {
namespace {

using namespace GameObjectType;

constexpr int TRACKS = getLayerIdFromType(CONVEYOR_BELT);
constexpr int SNAIL_BLOCKERS = getLayerIdFromType(SNAIL_BLOCKER);
constexpr std::array BREAK_EVERY_SHELL{ExplodeSource::SINGLE_BLOCK_BREAKER, ROW_BREAKER, COLUMN_BREAKER,
                                       DOUBLE_RAINBOW, BUTTERFLY};

// True once for each of the player's moves, at the moment `counting`.
bool countsMove(GameObject& piece, Moment moment, Moment counting) {
    if (piece.board().options().editor) return false;
    if (moment == Moment::Swap) piece.state.validSwap = true;
    return moment == counting && std::exchange(piece.state.validSwap, false);
}

void setTurnsToHatch(GameObject& shell, int turns) {
    shell.state.turnCount = turns;
    shell.state.variant = std::uint8_t(std::clamp(turns, 0, 255));
}

void spawnSnail(GameObject& shell) {
    Board& board = shell.board();
    GameObject& head = board.factory().createModel(
        {.type = SNAIL_HEAD, .color = Color::ANY, .cell = shell.cell(), .data = PieceData::emptyRecord()});
    SnailHeadObject::pickInitialDirection(head);
    board.removeObject(shell);
    board.addObject(head);
    board.show(0, happened::Sound{"hm_snail_spawn"});
}

ObjectList getPossibleSpawnPoints(const Board& board) {
    ObjectList points;
    for (GameObject* piece : board.objectsByColumn()) {
        const GameObject* blocker = board.getObject(piece->cell(), SNAIL_BLOCKERS);
        if (blocker && (blocker->is(SNAIL_BLOCKER) || blocker->is(SNAIL_SPAWN_BLOCKER))) continue;
        if ((piece->is(MATCH_OBJECT) || piece->is(PATH_GEMS)) && !board.getObject(piece->cell(), TRACKS))
            points.push_back(piece);
    }
    return points;
}

void spawnShell(GameObject& spawner) {
    Board& board = spawner.board();
    if (const ObjectList points = getPossibleSpawnPoints(board); !points.empty()) {
        GameObject& fruit = *board.random().pick(points);
        const Color color = isMatchColor(spawner.color()) ? spawner.color() : Color::ANY;
        GameObject& shell =
            board.factory().createModel({.type = SNAIL_SHELL, .color = color, .cell = fruit.cell()});
        board.removeObject(fruit);
        board.addObject(shell);
    }
    board.show(0, happened::Sound{"hm_snail_spawn"});
    board.resettle();
    spawner.state.turnCount = spawner.data()["turnsToSpawn"].asInt();
}

}  // namespace

void SnailShellObject::setData(GameObject& shell, PieceData data) const {
    setTurnsToHatch(shell, data.asInt());
}

void SnailShellObject::explode(GameObject& shell, const Hit& hit) const {
    const bool suitsItsColor =
        shell.color() == Color::ANY ? hit.explodeSource && !hit.source.empty() : hit.source.empty();
    if (suitsItsColor || std::ranges::count(BREAK_EVERY_SHELL, hit.source)) PieceClass::explode(shell, hit);
}

void SnailShellObject::doExplode(GameObject& shell, rt::Name source) const {
    if (!shell.board().options().editor) PieceClass::doExplode(shell, source);
}

void SnailShellObject::hear(GameObject& shell, Moment moment) const {
    if (!countsMove(shell, moment, Moment::FinalizeMove)) return;
    setTurnsToHatch(shell, shell.state.turnCount - 1);
    if (shell.state.turnCount <= 0) return spawnSnail(shell);
    shell.showChange();
}

void SnailShellObjectSpawn::setData(GameObject& spawner, PieceData data) const {
    spawner.state.turnCount = data["turnsToSpawn"].asInt();
}

void SnailShellObjectSpawn::hear(GameObject& spawner, Moment moment) const {
    if (!countsMove(spawner, moment, Moment::BoardReady) || --spawner.state.turnCount > 0) return;
    const std::span<const PieceData> maxSnailAmount = spawner.data()["maxSnailAmount"].items();
    if (!maxSnailAmount.empty() &&
        spawner.board().specialObjectsInBoard(SNAIL_HEAD) < maxSnailAmount[0].asInt())
        spawnShell(spawner);
}

}  // namespace game
