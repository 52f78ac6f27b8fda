#include "board/pieces/classes/PumpkinObject.h"

#include "board/pieces/managers/PumpkinManager.h"
#include "board/session/Board.h"

namespace game {
namespace {

bool isGrown(const GameObject* segment) {
    return segment->is(GameObjectType::VINE);
}

void turnInto(GameObject& segment, rt::Name type) {
    if (segment.is(type)) return;
    CreateData data = segment.getCreateData();
    data.type = type;
    data.data = segment.data();
    segment.board().morphObject(segment, segment.board().factory().createModel(data));
}

bool hasMatchOnBothSides(const GameObject& segment) {
    return segment.state.vine.insideDirections & segment.state.vine.outsideDirections;
}

// An X breaker cuts each segment that it reaches, and a column breaker cuts those that lie across its column.
// Otherwise a segment is cut once a piece has broken on each side of it. Pieces broken by a line, a blast or
// a rainbow do not count.
bool isCutBy(GameObject& segment, const GameObject& piece) {
    const bool isInside = piece.cell() == segment.cell();
    if (isInside && piece.explodeFromPowerup == GameObjectType::X_BREAKER) return true;
    const bool liesAcross = segment.hasWallOn(Direction::N) || segment.hasWallOn(Direction::S);
    if (piece.is(GameObjectType::COLUMN_BREAKER) && piece.cell().x == segment.cell().x && liesAcross)
        return true;
    if (!piece.explodeFromPowerup.empty()) return false;

    ComponentState::Vine& hits = segment.state.vine;
    if (isInside) hits.insideDirections |= segment.walledSides;
    hits.outsideDirections |=
        segment.walledSides & bitOf(getDirectionFromAdjacent(segment.cell(), piece.cell()));
    return hasMatchOnBothSides(segment);
}

}  // namespace

void PumpkinObject::doVineExplosion(GameObject& pumpkin, const GameObject& piece) {
    const ObjectList vine = PumpkinManager::of(pumpkin.board()).vineOf(pumpkin);
    for (int i = 0; i < vine.size() && isGrown(vine[i]); ++i) {
        if (!isCutBy(*vine[i], piece)) continue;
        pumpkin.state.vine.broken = true;
        for (int rest = i; rest < vine.size(); ++rest) turnInto(*vine[rest], GameObjectType::VINE_PATH);
        return;
    }
}

void PumpkinObject::hear(GameObject& pumpkin, Moment moment) const {
    if (moment != Moment::ReduceComplete) return;
    const ObjectList vine = PumpkinManager::of(pumpkin.board()).vineOf(pumpkin);
    int next = 0;
    for (int i = 0; i < vine.size(); ++i) {
        vine[i]->state.vine = {};
        if (isGrown(vine[i])) next = i + 1;
    }
    const bool wasCut = std::exchange(pumpkin.state.vine.broken, false);
    if (!wasCut && next < vine.size()) turnInto(*vine[next], GameObjectType::VINE);
}

}  // namespace game
