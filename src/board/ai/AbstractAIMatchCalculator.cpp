#include "board/ai/AbstractAIMatchCalculator.h"

#include "board/model/GameObjectUtil.h"
#include "board/pieces/classes/Blocker2x2Object.h"
#include "board/pieces/classes/CherryBombObject.h"
#include "board/pieces/classes/ColorPieObject.h"
#include "board/session/Board.h"

namespace game {
namespace {

// What a hit on this neighbour is worth, as a multiple of its score; negative if the hit does harm.
int interestIn(const GameObject& neighbor, const GameObject& piece, const LevelRequirementDef& goal) {
    if (ColorPieObject::isPie(neighbor))
        return int(ColorPieObject::lacksSlice(neighbor, piece.color())) + int(neighbor.layerCount() == 1);
    if (Blocker2x2Object::isBlocker(neighbor)) return neighbor.layerCount() < 4;
    if (neighbor.is(GameObjectType::PRIZE_BOX)) return 1;
    if (neighbor.is(GameObjectType::CHERRY_BOMB)) return CherryBombObject::throwsBlockers(neighbor) ? -1 : 1;
    if (neighbor.is(GameObjectType::SEED)) return -1;
    return neighbor.is(GameObjectType::MUFFIN) && goal.object_type == GameObjectType::MUFFIN;
}

bool isBehindVine(const GameObject& neighbor, const GameObject& piece) {
    const GameObject* wall = neighbor.board().getObjectByKey(neighbor.key(), Layer::WALLS);
    return wall && !wall->is(GameObjectType::THIN_WALL) &&
           wall->hasWallOn(getDirectionFromAdjacent(neighbor.cell(), piece.cell()));
}

}  // namespace

AbstractAIMatchCalculator::AbstractAIMatchCalculator(Board& board, double powerUpCreationFactor,
                                                     double powerUpUseFactor)
    : _board(board), _powerUpCreationFactor(powerUpCreationFactor), _powerUpUseFactor(powerUpUseFactor) {}

double AbstractAIMatchCalculator::getScoreOfMatch(const Goal& goal, const MatchCombo& match) {
    clearWeightedObjects();
    _purpose = Purpose::Move;
    _movedPiece = match.matchPiece;
    _landingCell = match.matchPieceTarget;

    double score = getScoreForCombination(goal, match);
    score += (matchPriority(MatchType::MATCH_3) - matchPriority(match.type)) * _powerUpCreationFactor;
    for (const GameObject* piece : match.matches) score += getScoreOfObject(goal, piece, Neighbors::Weigh);
    _movedPiece = nullptr;
    return score;
}

double AbstractAIMatchCalculator::getScoreOfTarget(const Goal& goal, const GameObject& piece) {
    clearWeightedObjects();
    return getScoreOfObject(goal, &piece, Neighbors::Ignore, Purpose::Target);
}

bool AbstractAIMatchCalculator::beginWeighing(const GameObject* piece, Purpose purpose) {
    _purpose = purpose;
    if (!piece || _weighedObjects[piece->key()]) return false;
    _weighedObjects.set(piece->key());
    return true;
}

rt::Random AbstractAIMatchCalculator::chanceAt(const GameObject& piece) const {
    return rt::Random(rt::Random(_board.options().seed).next() +
                      std::uint64_t(_board.swapCount() * KEY_COUNT + piece.key()));
}

double AbstractAIMatchCalculator::getScore(const GameObject& piece) const {
    return piece.definition().aiWeight + (targeted() ? piece.definition().molotovOffset : 0);
}

double AbstractAIMatchCalculator::getScoreForObjectLayers(const GameObject& piece) const {
    if (!piece.obstacle()) return 0;
    const double score = (piece.layerCount() + 1) * 0.5 + (targeted() ? piece.definition().molotovOffset : 0);
    return piece.is(GameObjectType::SEED) ? -score : score;
}

double AbstractAIMatchCalculator::getScoreForComponents(const Goal& goal, const GameObject& piece,
                                                        Neighbors neighbors) {
    if (neighbors == Neighbors::Weigh || !piece.hasComponentOfType(ComponentType::BREAKER)) return 0;
    const GameObject* origin = &piece == _movedPiece ? _board.getObject(_landingCell) : &piece;
    double score = 0;
    for (const BreakType shape : piece.state.breaker.shapes) {
        if (shape == BreakType::BOMB) score += getScoreForBombBreaker(goal, origin);
        if (shape == BreakType::X) score += getScoreForXBreaker(goal, origin);
        if (shape == BreakType::ROW) score += getScoreForRowBreaker(goal, origin);
        if (shape == BreakType::COLUMN) score += getScoreForColumnBreaker(goal, origin);
    }
    return score;
}

double AbstractAIMatchCalculator::getScoreForNeighbor(const Goal& goal, const GameObject& piece,
                                                      const GameObject& neighbor) {
    int times = int(isBehindVine(neighbor, piece));
    if (!neighbor.is(GameObjectType::MATCH_OBJECT)) times += interestIn(neighbor, piece, goal);
    if (neighbor.obstacle()) ++times;
    return times * getScore(neighbor) + getScoreForComponents(goal, neighbor, Neighbors::Weigh);
}

// ---- what special pieces would reach ----

double AbstractAIMatchCalculator::getScoreForCombination(const Goal& goal, const MatchCombo& match) {
    const bool withX = match.type == MatchType::MATCH_LINEBREAKER_X || match.type == MatchType::MATCH_X_X;
    const bool withBomb = match.type == MatchType::MATCH_LINEBREAKER_BOMB;
    if (!withX && !withBomb && match.type != MatchType::MATCH_LINEBREAKER_LINEBREAKER) return 0;
    const GameObject* centre = _board.getObject(_landingCell);
    if (!centre) return 0;

    double score = getScoreForRowBreaker(goal, centre);
    score += getScoreForColumnBreaker(goal, centre);
    if (withX) score += getScoreForXBreaker(goal, centre);
    if (!withBomb) return score;
    for (const Direction side : {Direction::W, Direction::E})
        score += getScoreForColumnBreaker(goal, _board.getObject(_landingCell.towards(side)));
    for (const Direction side : {Direction::S, Direction::N})
        score += getScoreForRowBreaker(goal, _board.getObject(_landingCell.towards(side)));
    return score;
}

double AbstractAIMatchCalculator::getScoreForRowBreaker(const Goal& goal, const GameObject* origin) {
    if (!origin) return 0;
    Reach reach;
    for (int x = 0; x < _board.width(); ++x) reach.push_back({x, origin->cell().y});
    return getScoreForReach(goal, *origin, reach);
}

double AbstractAIMatchCalculator::getScoreForColumnBreaker(const Goal& goal, const GameObject* origin) {
    if (!origin) return 0;
    Reach reach;
    for (int y = 0; y < _board.height(); ++y) reach.push_back({origin->cell().x, y});
    return getScoreForReach(goal, *origin, reach);
}

double AbstractAIMatchCalculator::getScoreForBombBreaker(const Goal& goal, const GameObject* origin) {
    if (!origin) return 0;
    Reach reach;
    for (int dx = -1; dx <= 1; ++dx)
        for (int dy = -1; dy <= 1; ++dy) reach.push_back(origin->cell() + Cell{dx, dy});
    return getScoreForReach(goal, *origin, reach);
}

// Weighs each diagonal up to the rim of the board, but none for a piece that starts on the rim.
double AbstractAIMatchCalculator::getScoreForXBreaker(const Goal& goal, const GameObject* origin) {
    if (!origin) return 0;
    const auto isInside = [&](Cell cell) {
        return _board.contains(cell - Cell{1, 1}) && _board.contains(cell + Cell{1, 1});
    };
    Reach reach;
    for (const Direction diagonal : {Direction::SW, Direction::NW, Direction::SE, Direction::NE})
        for (Cell cell = origin->cell(); isInside(cell);) {
            cell = cell.towards(diagonal);
            reach.push_back(cell);
        }
    return getScoreForReach(goal, *origin, reach);
}

double AbstractAIMatchCalculator::getScoreForReach(const Goal& goal, const GameObject& origin,
                                                   const Reach& reach) {
    double score = 0;
    for (const Cell cell : reach) {
        const GameObject* piece = _board.getObject(cell);
        if (!piece) continue;
        const bool wastesRainbow =
            piece->is(GameObjectType::RAINBOW) || piece->is(GameObjectType::DOUBLE_RAINBOW);
        if (targeted() && wastesRainbow) return 0;
        if (!GameObjectUtil::isPowerup(*piece))
            score += getScoreOfObject(goal, piece, Neighbors::Ignore, _purpose);
    }
    return chanceAt(origin).uniform() > _powerUpUseFactor ? -1 : score * _powerUpUseFactor;
}

}  // namespace game
