#include "board/ai/OrderFulfillmentAIMatchCalculator.h"

#include "board/model/BoardUtils.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

using GameObjectUtil::matchesObject;

constexpr double BONUS_FOR_POWERUP_GOAL = 2;

// Whether the tile will count towards its goal when the piece on it is matched.
bool waitsForMatch(const GameObject& tile) {
    return tile.hasComponentOfType(ComponentType::CLEARABLE) ||
           (tile.is(GameObjectType::DISCO_SQUARE) && !tile.state.variant);
}

double shareDone(const LevelRequirementDef& goal) {
    return goal.value > 0 ? double(goal.current) / goal.value : 1;
}

}  // namespace

double OrderFulfillmentAIMatchCalculator::getScoreOfMatch(const Goal& goal, const MatchCombo& match) {
    double score = AbstractAIMatchCalculator::getScoreOfMatch(goal, match);
    const bool wantsPowerups = goal.object_type == Goal::POWERUPS;
    if (match.isPowerUpCombination()) {
        score += getScoreForColorCombination(goal, match);
        if (wantsPowerups && combinationIndex(match.type) > 1) score += BONUS_FOR_POWERUP_GOAL;
        score *= _powerUpUseFactor;
    }
    if (wantsPowerups && match.type != MatchType::MATCH_3) score += BONUS_FOR_POWERUP_GOAL;
    return match.isPowerUpCombination() ? score : score * _powerUpCreationFactor;
}

double OrderFulfillmentAIMatchCalculator::getScoreOfObject(const Goal& goal, const GameObject* piece,
                                                           Neighbors neighbors, Purpose purpose) {
    if (!beginWeighing(piece, purpose) || piece->exploded) return 0;
    if (piece->definition().aiWeight < 0) return piece->definition().aiWeight;

    double score = piece->hasModifier() ? piece->getModifiedScoreIncentive() : 0;
    score += getScoreForComponents(goal, *piece, neighbors);
    score += getScoreForBoardLayers(goal, *piece) + getScoreForObjectLayers(*piece);
    if (neighbors == Neighbors::Weigh && !targeted()) score += getScoreForNeighbors(goal, *piece);
    if (matchesObject(goal, piece)) score += getScoreForMatchedObject(goal, *piece);
    return score;
}

// A piece that spawns or spreads what the customer ordered is worth something for the order too.
double OrderFulfillmentAIMatchCalculator::getScoreForComponents(const Goal& goal, const GameObject& piece,
                                                                Neighbors neighbors) {
    double score = AbstractAIMatchCalculator::getScoreForComponents(goal, piece, neighbors);
    if (piece.hasComponentOfType(ComponentType::SPAWN_ON_EXPLODE)) {
        const ComponentSettings::SpawnOnExplode& spawn = piece.settings().spawnOnExplode;
        const bool inColor = spawn.color == goal.color && !spawn.colorOfTarget;
        if (inColor && !spawn.types.empty() && chanceAt(piece).pick(spawn.types) == goal.object_type)
            score += getScoreForMatchedObject(goal, piece);
    }
    if (piece.hasComponentOfType(ComponentType::CREEP) &&
        piece.settings().creep.spawnType == goal.object_type) {
        const int count =
            BoardUtils::findGameObjects(_board, {}, {GameObjectTypeFilter(goal.object_type)}).size();
        score += getScoreForMatchedObject(goal, piece) * count / std::max(1, goal.left() / 2);
    }
    return score;
}

double OrderFulfillmentAIMatchCalculator::getScoreForNeighbor(const Goal& goal, const GameObject& piece,
                                                              const GameObject& neighbor) {
    const double score = AbstractAIMatchCalculator::getScoreForNeighbor(goal, piece, neighbor);
    return matchesObject(goal, &neighbor) ? score + getScoreForMatchedObject(goal, neighbor) : score;
}

double OrderFulfillmentAIMatchCalculator::getScoreForNeighbors(const Goal& goal, const GameObject& piece) {
    double score = 0;
    for (const Direction side : SIDES) {
        const GameObject* neighbor = _board.getObjectByKey(matchedCell(piece).towards(side).key());
        if (!neighbor || neighbor == &piece) continue;
        score += getScoreForNeighbor(goal, piece, *neighbor);
        if (neighbor->is(GameObjectType::ICE_CUBE) && matchesObject(goal, &piece)) score += getScore(piece);
    }
    return score;
}

double OrderFulfillmentAIMatchCalculator::getScoreForColorCombination(const Goal& goal,
                                                                      const MatchCombo& match) const {
    if (match.type == MatchType::MATCH_RAINBOW_RAINBOW || match.type == MatchType::MATCH_MAGNET_MAGNET)
        return _board.width() * _board.height();
    const auto takesWholeColor = [](const GameObject* piece) {
        return GameObjectUtil::takesWholeColor(*piece);
    };
    if (std::ranges::none_of(match.matches, takesWholeColor)) return 0;

    double score = 0;
    for (const GameObject* piece : match.matches) {
        if (matchesObject(goal, piece))
            score += goal.left() + 10;
        else
            score += GameObjectUtil::isPowerup(*piece) ? 15 : 5;
    }
    return score;
}

// The more of an order is still missing, the more each piece of it is worth.
double OrderFulfillmentAIMatchCalculator::getScoreForMatchedObject(const Goal& goal,
                                                                   const GameObject& piece) const {
    const double weight = targeted() ? piece.definition().molotovOffset : piece.definition().aiWeight;
    const double urgency = 1.5 - shareDone(goal);
    const bool doubled = _board.getObjectByKey(matchedCell(piece).key(), Layer::DOUBLERS) != nullptr;
    return weight + weight * urgency + (doubled ? getScore(piece) : 0);
}

// Tiles are worth more when the goal is nearly met, because the last few are the hardest to reach.
double OrderFulfillmentAIMatchCalculator::getScoreForBoardLayers(const Goal& goal,
                                                                 const GameObject& piece) const {
    const int key = matchedCell(piece).key();
    int wanted = 0;
    for (std::uint32_t layers = _board.layersAt(key); layers; layers &= layers - 1) {
        const GameObject* tile = _board.getObjectByKey(key, std::countr_zero(layers));
        wanted += waitsForMatch(*tile) && matchesObject(goal, tile);
    }
    if (_board.usesLayer(Layer::TARGETS))
        for (const GameObject* target : _board.objects(Layer::TARGETS))
            wanted += target->state.occupiedKeys[key] && matchesObject(goal, target);
    return wanted == 0 ? 0 : wanted * (getScoreForMatchedObject(goal, piece) + 10 * shareDone(goal));
}

double PathAIMatchCalculator::getScoreOfObject(const Goal& goal, const GameObject* piece, Neighbors neighbors,
                                               Purpose purpose) {
    const double score = OrderFulfillmentAIMatchCalculator::getScoreOfObject(goal, piece, neighbors, purpose);
    const bool movesCharacter =
        piece && std::ranges::count(piece->goalTypes(), goal.data.path_movement.asName()) > 0;
    return movesCharacter ? score + getScore(*piece) : score;
}

}  // namespace game
