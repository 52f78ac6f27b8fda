#include "board/breaks/EndGameBonusUtil.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr double STEP_INTERVAL = 0.15;
constexpr double STAR_FLIGHT = 0.5;
constexpr int STEPS_BEFORE_DETONATION = 3;

std::span<const rt::Name> piecesOfBonus(rt::Name type) {
    static constexpr std::array LINES{GameObjectType::ROW_BREAKER, GameObjectType::COLUMN_BREAKER};
    if (type == EndGameBonusUtil::LINE_BREAKER) return LINES;
    if (type == EndGameBonusUtil::BOMB) return {&GameObjectType::BOMB_BREAKER, 1};
    if (type == EndGameBonusUtil::DIAMOND) return {&GameObjectType::GENERIC_BOMB_BREAKER, 1};
    if (type == EndGameBonusUtil::X_BREAKER) return {&GameObjectType::GENERIC_X_BREAKER, 1};
    return {};
}

}  // namespace

EndGameBonusUtil::EndGameBonusUtil(Board& board) : _board(board) {
    listenTo(board.bus());
}

void EndGameBonusUtil::spawn(rt::Name type) {
    const std::span<const rt::Name> types = piecesOfBonus(type);
    const int movesLeft = std::max(0, _board.matchManager().moveLeft());
    const ObjectList chosen = ObjectBreakerUtil::selectNumObject(_board, types.empty() ? 0 : movesLeft);

    double delay = 0;
    for (GameObject* fruit : chosen) {
        delay += STEP_INTERVAL;
        _board.clock().after(delay, [this, fruit, types] { spawnBonus(*fruit, types); });
    }
    if (!chosen.empty()) delay += STAR_FLIGHT;
    for (int move = chosen.size(); move < movesLeft; ++move) {
        delay += STEP_INTERVAL;
        _board.clock().after(delay, [this] {
            useMove();
            payMove();
        });
    }
    _board.clock().after(delay + STEPS_BEFORE_DETONATION * STEP_INTERVAL, [this] { detonate(); });
}

void EndGameBonusUtil::spawnBonus(GameObject& fruit, std::span<const rt::Name> types) {
    _board.show(0, happened::Sound{.name = "hm_sfx_piece_flying", .multiple = false, .interruptable = true});
    _board.show(
        0, happened::Flight{
               happened::Flight::BonusStar, {}, {}, fruit.id(), fruit.cell(), fruit.color(), STAR_FLIGHT});
    useMove();
    _board.clock().after(STAR_FLIGHT, [this, &fruit, types] {
        _board.show(
            0, happened::Sound{.name = "hm_sfx_piece_landing_01", .multiple = true, .interruptable = true});
        payMove();
        ObjectBreakerUtil::morphObjectTo(fruit, types, Color::NONE, MorphEffect::BonusPulse);
    });
}

void EndGameBonusUtil::useMove() {
    _board.matchManager().setMove(_board.matchManager().move() + 1);
}

void EndGameBonusUtil::payMove() {
    _board.bus().send(&BoardListener::onAddedExtraMovePoints, POINTS_PER_MOVE);
}

// In a won game every reduce step sets off one special piece, so this only has to settle the board.
void EndGameBonusUtil::detonate() {
    _detonating = true;
    _board.resettle();
}

void EndGameBonusUtil::addObjectsToExplode(Board& board) {
    for (const GameObject* piece : board.objects()) {
        if (!GameObjectUtil::isPowerup(*piece)) continue;
        std::erase(board.explodeQueue, piece->id());
        board.explodeQueue.push_back(piece->id());
    }
}

void EndGameBonusUtil::onFinalizeMove() {
    if (std::exchange(_detonating, false)) _board.bus().send(&BoardListener::onEndGameBonusComplete);
}

}  // namespace game
