#include "board/ai/BoardMoveMaker.h"

#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

using MatchColors = AbstractBoard::MatchColors;

// Enough for a full board of four colours, where about one shuffle in seven hundred leaves no match.
constexpr int SHUFFLE_ATTEMPTS = 6000;
constexpr int RECOLOR_PASSES = 100;
constexpr int CUSTOMERS_AT_ONCE = 3;

inline bool combine(const GameObject& one, const GameObject& other) {
    const bool anySpecial = GameObjectUtil::isPowerup(one) || GameObjectUtil::isPowerup(other);
    return anySpecial && BoardMatcher::combinationOf(one, other);
}

bool canShuffle(const GameObject& piece) {
    return piece.is(GameObjectType::MATCH_OBJECT) && piece.interactable() && piece.matchable() &&
           !piece.hasComponentOfType(ComponentType::BREAKER) &&
           !piece.hasComponentOfType(ComponentType::MOLECULE);
}

// Between moves of equal weight the better shape wins, and a combination beats every shape.
struct Worth {
    double weight;
    int rank;

    auto operator<=>(const Worth&) const = default;
};

}  // namespace

// Calls `found` for each valid move, and stops when it returns true. Returns false if it never did.
template <class Found> bool BoardMoveMaker::findMoves(const MatchColors& colors, Found found) const {
    const BoardMatcher::MatchingSwaps matching = BoardMatcher::findMatchingSwaps(colors);
    const auto isValidMove = [this](const GameObject& piece, Move move, bool makesMatch) {
        const GameObject* other = _board.getObjectByKey(move.to().key());
        if (!other || !(makesMatch || combine(piece, *other))) return false;
        return _board.boardSwapper().canSwap(piece, *other, move.direction);
    };
    for (int x = 0; x < _board.width(); ++x) {
        for (int y = 0; y < _board.height(); ++y) {
            const int key = AbstractBoard::getKey(x, y);
            const GameObject* piece = _board.getObjectByKey(key);
            if (!piece) continue;
            const Move north{{x, y}, Direction::N}, east{{x, y}, Direction::E};
            if (isValidMove(*piece, north, matching.north[key]) && found(north)) return true;
            if (isValidMove(*piece, east, matching.east[key]) && found(east)) return true;
        }
    }
    return false;
}

bool BoardMoveMaker::hasValidMove() const {
    return findMoves(_board.matchColors(), [](Move) { return true; });
}

MoveList BoardMoveMaker::getValidMoves() const {
    MoveList moves;
    findMoves(_board.matchColors(), [&moves](Move move) {
        moves.push_back(move);
        return false;
    });
    return moves;
}

std::optional<Move> BoardMoveMaker::getAIMove(rt::Random& random, AIStyle style) {
    MoveList moves = getValidMoves();
    if (moves.empty()) return std::nullopt;
    if (style == AIStyle::Random) return random.pick(moves);

    random.shuffle(moves);  // so that chance decides between equal moves
    return getBestAIMove(moves);
}

Move BoardMoveMaker::getBestAIMove(const MoveList& moves) {
    Move best = moves.front();
    std::optional<Worth> bestWorth;
    const auto consider = [&](Move move, std::optional<MatchCombo> match) {
        if (!match) return;
        if (match->isPowerUpCombination()) match->matchPieceTarget = move.to();
        match->matchWeight = calcMatchWeight(*match);
        const Worth worth{match->matchWeight, -matchPriority(match->type)};
        if (bestWorth && worth <= *bestWorth) return;
        bestWorth = worth;
        best = move;
    };

    const BoardMatcher& matcher = _board.boardMatcher();
    for (const Move move : moves) {
        GameObject& one = *_board.getObject(move.from);
        GameObject& other = *_board.getObject(move.to());
        if (combine(one, other)) {
            // Only here does the direction matter: the combination goes off where the moved piece lands.
            consider(move, matcher.getSwappedObjectsMatch(one, other));
            consider({move.to(), getOpposite(move.direction)}, matcher.getSwappedObjectsMatch(other, one));
        } else {
            consider(move, matcher.getMatchAfterSwap(one, other));
            consider(move, matcher.getMatchAfterSwap(other, one));
        }
    }
    return best;
}

double BoardMoveMaker::calcMatchWeight(const MatchCombo& match) const {
    IAIMatchCalculator& calculator = _board.objectiveManager().aiMatchCalculator();
    int goalsToWeigh = _board.level().mode == ObjectiveType::ORDER_FULFILLMENT ? CUSTOMERS_AT_ONCE
                                                                               : int(_board.goals.size());
    double weight = 0;
    for (const LevelRequirementDef& goal : _board.goals)
        if (!goal.isComplete() && goalsToWeigh-- > 0) weight += calculator.getScoreOfMatch(goal, match);
    return weight;
}

ObjectList BoardMoveMaker::getShuffleObjects() const {
    ObjectList pieces;
    for (GameObject* piece : _board.objects())
        if (canShuffle(*piece)) pieces.push_back(piece);
    return pieces;
}

// Shuffles a copy of the colours until it has a move and no match. Only then are the pieces moved.
bool BoardMoveMaker::shuffle() {
    ObjectList pieces = getShuffleObjects();
    FixedList<Cell, MAX_CELLS> cells;
    for (const GameObject* piece : pieces) cells.push_back(piece->cell());

    MatchColors colors = _board.matchColors();
    const int attempts = std::min(SHUFFLE_ATTEMPTS, 1 << std::min(2 * pieces.size(), 30));
    for (int attempt = 0; attempt < attempts; ++attempt) {
        _board.random().shuffle(pieces);
        for (int i = 0; i < pieces.size(); ++i)
            colors[cells[i].key()] = _board.matchColors()[pieces[i]->key()];
        if (BoardMatcher::hasMatches(colors) || !findMoves(colors, [](Move) { return true; })) continue;

        for (int i = 0; i < pieces.size(); ++i) {
            _board.show(0,
                        happened::Moved{
                            pieces[i]->id(), pieces[i]->cell(), {PathPoint::at(cells[i])}, Motion::Shuffled});
            _board.dropObject(*pieces[i], cells[i]);
        }
        return true;
    }
    return false;
}

void BoardMoveMaker::removeMatchesByChangeColor() {
    const BoardMatcher& matcher = _board.boardMatcher();
    const ObjectList pieces = _board.objects();
    bool changed = true;
    for (int pass = 0; pass < RECOLOR_PASSES && changed && matcher.hasMatchesOnBoard(); ++pass) {
        changed = false;
        for (GameObject* piece : pieces) {
            const bool isFree =
                GameObjectUtil::isMatchObject(*piece) && _board.level().freeColor[piece->key()];
            if (isFree && matcher.hasMatchOnObject(*piece)) changed |= changeColor(*piece);
        }
    }
}

bool BoardMoveMaker::changeColor(GameObject& piece) {
    ColorMap others = _board.level().spawning.colors;
    if (others.total() <= 0)
        for (const Color color : ColorConfig::MATCH_COLORS) others.set(color, 1);
    others.set(piece.color(), 0);
    if (others.total() <= 0) return false;
    piece.setColor(_board.colors().selectColor(others));
    return true;
}

}  // namespace game
