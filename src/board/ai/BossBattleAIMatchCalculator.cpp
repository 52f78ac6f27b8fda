#include "board/ai/BossBattleAIMatchCalculator.h"

#include "board/model/GameObjectUtil.h"
#include "board/objectives/boss/BossBattleManager.h"
#include "board/session/Board.h"

namespace game {

double BossBattleAIMatchCalculator::getScoreOfMatch(const Goal& goal, const MatchCombo& match) {
    const double score = AbstractAIMatchCalculator::getScoreOfMatch(goal, match);
    return match.isPowerUpCombination() ? score + getReachOfCombination(match) * _powerUpUseFactor : score;
}

int BossBattleAIMatchCalculator::getReachOfCombination(const MatchCombo& match) const {
    if (match.type == MatchType::MATCH_RAINBOW_RAINBOW || match.type == MatchType::MATCH_MAGNET_MAGNET)
        return _board.width() * _board.height();
    const auto takesWholeColor = [](const GameObject* piece) {
        return GameObjectUtil::takesWholeColor(*piece);
    };
    if (std::ranges::none_of(match.matches, takesWholeColor)) return 5;

    int reach = 0;
    for (const GameObject* piece : match.matches) reach += GameObjectUtil::isPowerup(*piece) ? 15 : 5;
    return reach;
}

double BossBattleAIMatchCalculator::getScoreOfObject(const Goal& goal, const GameObject* piece,
                                                     Neighbors neighbors, Purpose purpose) {
    if (!beginWeighing(piece, purpose)) return 0;
    if (piece->definition().aiWeight < 0) return piece->definition().aiWeight;

    double score = piece->getModifiedScoreIncentive();
    // The target of a rocket, or a piece that a blast would hit, counts alone. For a piece of a match, the
    // tile below it and the pieces beside it count too.
    if (targeted() || neighbors == Neighbors::Ignore) return score;

    score += getScoreForComponents(goal, *piece, Neighbors::Ignore) + getScoreForTile(*piece);
    for (const Direction side : SIDES)
        if (const GameObject* neighbor = _board.getObject(matchedCell(*piece).towards(side)))
            if (neighbor != piece) score += getScoreForNeighbor(goal, *piece, *neighbor);
    return score;
}

double BossBattleAIMatchCalculator::getScoreForTile(const GameObject& piece) const {
    const GameObject* tile = _board.getObject(matchedCell(piece), BossBattleManager::TILE_LAYER);
    if (!tile || !tile->hasComponentOfType(ComponentType::CONTROLLABLE)) return 0;
    return ControllableComponent::controlledBy(*tile) == _duel.currentController()
               ? 0
               : getScore(*tile) * _aggression;
}

}  // namespace game
