#include "board/breaks/ObjectBreakerUtil.h"
#include "board/model/GameObjectUtil.h"
#include "board/pieces/classes/ColorPieObject.h"
#include "board/pieces/classes/SnailObject.h"
#include "board/pieces/managers/SnailMatchManager.h"
#include "board/session/Board.h"
#include "board/stage/Retiming.h"

namespace game::ObjectBreakerUtil {
namespace {

constexpr int SMALL_X_LENGTH = 3;

void breakSnail(GameObject& part) {
    if (part.is(GameObjectType::SNAIL_HEAD))
        part.explode();
    else
        SnailMatchManager::of(part.board()).addSnailObjectFromVector(part);
}

void snailMatcherBreaker(const GameObject& origin, double time) {
    SnailMatchManager& snails = SnailMatchManager::of(origin.board());
    if (!snails.hasPartsFromVectors()) return;
    origin.board().clock().at(time, [&snails] { snails.forceExplode(GameObjectType::COLUMN_BREAKER); });
}

void fillPie(GameObject& pie, const GameObject& origin, const Wave& wave) {
    if (wave.by == BreakBy::Booster)
        ColorPieObject::explodeWithColor(pie, Color::RANDOM, wave.start);
    else
        ColorPieObject::explodeWithColor(pie, origin.color());
}

// False if this booster has already hit the piece.
bool claimForBooster(GameObject& piece, const Wave& wave) {
    if (wave.by != BreakBy::Booster || !wave.explodedObjects) return true;
    if (wave.explodedObjects->contains(&piece)) return false;
    wave.explodedObjects->push_back(&piece);
    piece.exploded = false;
    return true;
}

// A piece's SPAWN_ON_EXPLODE may be inactive until a countdown ends. Activates the component before the last
// hit, so that a piece that is destroyed early still spawns something. Only a seed then spawns nothing.
void releaseSpawn(GameObject& piece) {
    if (piece.layerCount() > 0 || piece.is(GameObjectType::SEED)) return;
    if (piece.hasComponentOfType(ComponentType::SPAWN_ON_EXPLODE))
        piece.setActive(ComponentType::SPAWN_ON_EXPLODE, true);
}

void breakDiagonals(GameObject& origin, int maxDistance, const Wave& wave) {
    breakAlongVectors(origin, {origin.cell(), VECTORS_X, {}, maxDistance}, wave);
    snailMatcherBreaker(origin, wave.start);
}

// The ring has four edges. If a piece stops the wave on one edge, the next edge begins there.
void breakRing(GameObject& origin, int radius, const Wave& wave) {
    constexpr Cell EDGES[]{{1, 1}, {1, -1}, {-1, -1}, {-1, 1}};
    Cell cell = origin.cell() - Cell{radius, 0};
    for (const Cell along : EDGES)
        for (int i = 0; i < radius && !breakNext(cell, origin, wave); ++i) cell = cell + along;
}

}  // namespace

double hitTime(const GameObject& piece) {
    return std::max(piece.animationOffset(), piece.board().clock().now());
}

bool isSpokenFor(const GameObject& piece) {
    return piece.explodeFromDirectMatch || piece.explodeFromSpecialCombo;
}

bool breakNext(Cell cell, GameObject& origin, const Wave& wave, rt::Name source) {
    GameObject* piece = origin.board().getObject(cell);
    if (!piece) {
        bringHitsForward(origin.board().context(), cell, wave.start);
        return false;
    }
    if (SnailObject::isSnail(*piece)) {
        breakSnail(*piece);
        return false;
    }
    if (!piece->breakable() || isSpokenFor(*piece)) {
        if (ColorPieObject::isPie(*piece)) fillPie(*piece, origin, wave);
        return false;
    }
    if (!claimForBooster(*piece, wave)) return false;

    const bool stops = piece->canKillBreaker(wave.by);
    piece->explodeFromPowerup = GameObjectUtil::isPowerup(origin) ? origin.type() : rt::Name();
    releaseSpawn(*piece);
    piece->explode(wave.start, &origin, source);
    return stops;
}

void breakAlongVectors(GameObject& origin, const Walk& walk, const Wave& wave) {
    if (!origin.hasLocation()) return;
    const bool strikesOwnCellOnce = wave.by == BreakBy::Booster && ColorPieObject::isPie(origin);
    for (const Cell vector : walk.vectors) {
        Cell cell = walk.from;
        for (int steps = 0; steps < walk.maxDistance && origin.board().contains(cell); ++steps) {
            if (breakNext(cell, origin, wave.later(steps * wave.step), walk.source)) break;
            cell = cell + vector;
        }
        if (strikesOwnCellOnce) return;
    }
}

void breakColumn(GameObject& origin, int diameter, const Wave& wave) {
    for (int dx = -diameter / 2; dx <= diameter / 2; ++dx)
        breakAlongVectors(
            origin, {origin.cell() + Cell{dx, 0}, VECTORS_COLUMN, GameObjectType::COLUMN_BREAKER}, wave);
    snailMatcherBreaker(origin, wave.start);
}

void breakRow(GameObject& origin, int diameter, const Wave& wave) {
    for (int dy = -diameter / 2; dy <= diameter / 2; ++dy)
        breakAlongVectors(origin, {origin.cell() + Cell{0, dy}, VECTORS_ROW, GameObjectType::ROW_BREAKER},
                          wave);
    snailMatcherBreaker(origin, wave.start);
}

void breakCross(GameObject& origin, int radius, const Wave& wave) {
    breakRow(origin, radius, wave);
    breakColumn(origin, radius, wave.later(COLUMNS_AFTER_ROWS));
}

void break8Direction(GameObject& origin, const Wave& wave) {
    breakRow(origin, 1, wave);
    breakColumn(origin, 1, wave);
    breakX(origin, wave.later(DIAGONALS_AFTER_LINES));
}

void breakX(GameObject& origin, const Wave& wave) {
    breakDiagonals(origin, MAX_COLUMNS, wave);
}

void breakXSmall(GameObject& origin, const Wave& wave) {
    breakDiagonals(origin, SMALL_X_LENGTH, wave);
}

void breakDiamond(GameObject& origin, int maxRadius, const Wave& wave) {
    for (int radius = 1; radius < maxRadius; ++radius)
        breakRing(origin, radius, wave.later(radius * wave.step));
    snailMatcherBreaker(origin, wave.start + (maxRadius - 1) * wave.step);
}

void breakSquare(GameObject& origin, int radius, BreakBy by) {
    const Wave wave{.start = hitTime(origin) + ANIMATION_BREAK_OFFSET, .by = by};
    for (int dx = 1 - radius; dx < radius; ++dx)
        for (int dy = 1 - radius; dy < radius; ++dy)
            if (breakNext(origin.cell() + Cell{dx, dy}, origin, wave)) break;
}

}  // namespace game::ObjectBreakerUtil
