#include "board/breaks/ObjectBreakerUtil.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"

namespace game::ObjectBreakerUtil {
namespace {

bool canBeStruck(const GameObject* piece) {
    return piece && piece->isOnBoard() && piece->breakable() && !isSpokenFor(*piece);
}

// When a piece breaks, the stage shows the effect of its morph type, such as "rainbow". So each piece that
// `origin` breaks gets the morph type of `origin`.
void passOnMorphMark(const GameObject& origin, GameObject& piece) {
    if (origin.hasComponentOfType(ComponentType::MORPH))
        GameObjectComponentFactory::addMorphToObject(piece, origin.state.morphType);
}

void showMove(const GameObject& piece, Cell from, Cell to, Motion motion, double time = 0) {
    piece.board().show(time, happened::Moved{piece.id(), from, {PathPoint::at(to)}, motion});
}

// The piece's highest score for an open goal; if no goal is open, its score for `fallback`.
double rocketScore(Board& board, const GameObject& piece, const LevelRequirementDef& fallback) {
    IAIMatchCalculator& calculator = board.objectiveManager().aiMatchCalculator();
    std::optional<double> best;
    for (const LevelRequirementDef& goal : board.goals) {
        if (goal.isComplete()) continue;
        const double score = calculator.getScoreOfTarget(goal, piece);
        if (!best || score > *best) best = score;
    }
    return best ? *best : calculator.getScoreOfTarget(fallback, piece);
}

}  // namespace

void breakAll(GameObject& origin) {
    for (GameObject* piece : origin.board().objectsByColumn()) {
        if (!canBeStruck(piece)) continue;
        passOnMorphMark(origin, *piece);
        piece->explode(hitTime(origin));
    }
}

void breakAllWithTime(GameObject& origin, std::span<const double> timeByDistance) {
    for (GameObject* piece : origin.board().objectsByColumn()) {
        const std::size_t distance = std::min<std::size_t>(
            std::lround(origin.cell().distanceTo(piece->cell())), timeByDistance.size());
        if (distance == 0 || !canBeStruck(piece)) continue;
        passOnMorphMark(origin, *piece);
        piece->explode(hitTime(origin) + timeByDistance[distance - 1], nullptr,
                       GameObjectType::DOUBLE_RAINBOW);
    }
}

bool canBreakAllBonuses(const Board& board) {
    return std::ranges::any_of(board.objects(),
                               [](const GameObject* piece) { return GameObjectUtil::isPowerup(*piece); });
}

bool breakAllBonuses(Board& board) {
    if (!canBreakAllBonuses(board)) return false;
    ObjectList uncovered;
    for (GameObject* piece : board.objectsByColumn()) {
        if (!piece->isOnBoard() || !GameObjectUtil::isPowerup(*piece)) continue;
        if (piece->hasModifier() && !piece->explodeFromSpecialCombo &&
            piece->checkFlag(GameObjectFlags::EXPLODABLE)) {
            piece->explodeModifier();
            uncovered.push_back(piece);
        } else {
            piece->explode();
        }
    }
    for (GameObject* piece : uncovered)
        if (piece->isOnBoard()) piece->explode();
    return true;
}

void breakArray(const ObjectList& pieces) {
    for (GameObject* piece : pieces)
        if (canBeStruck(piece)) piece->explode(hitTime(*piece) + ANIMATION_BREAK_OFFSET);
}

void breakArrayOnNextReduce(const ObjectList& pieces) {
    for (const GameObject* piece : pieces) piece->board().explodeQueue.push_back(piece->id());
}

ObjectList getRandomOnNextReduce(const GameObject& except, int count) {
    ObjectList pieces;
    for (GameObject* piece : except.board().objectsByColumn())
        if (piece != &except) pieces.push_back(piece);
    except.board().random().shuffle(pieces);
    pieces.truncate(count);
    return pieces;
}

ObjectList selectNumObject(Board& board, int count) {
    ObjectList fruit = GameObjectUtil::findAll(GameObjectType::MATCH_OBJECT, board);
    board.random().shuffle(fruit);
    fruit.truncate(count);
    return fruit;
}

void goalBasedSort(ObjectList& pieces, Board& board) {
    if (board.goals.empty()) return;
    struct Ranked {
        double score;
        int place;  // equal scores keep their order
        GameObject* piece;
    };
    const LevelRequirementDef& fallback = board.random().pick(board.goals);
    FixedList<Ranked, MAX_CELLS> ranking;
    for (GameObject* piece : pieces) {
        piece->debug.butterflyScore = rocketScore(board, *piece, fallback);
        ranking.push_back({piece->debug.butterflyScore, ranking.size(), piece});
    }
    std::ranges::sort(ranking, {}, [](const Ranked& entry) { return std::pair(-entry.score, entry.place); });
    std::ranges::transform(ranking, pieces.begin(), &Ranked::piece);
}

void moveObjectTo(GameObject& piece, Cell to, double time, Motion motion) {
    showMove(piece, piece.cell(), to, motion, time);
    piece.board().moveObject(piece, to);
}

void wrapObjectTo(GameObject& piece, Cell to, Direction out, Direction in, double time) {
    const Path path{PathPoint::at(piece.cell().towards(out)), PathPoint::at(to.towards(getOpposite(in))),
                    PathPoint::at(to)};
    piece.board().show(time, happened::Moved{piece.id(), piece.cell(), path, Motion::Wrapped});
    piece.board().moveObject(piece, to);
}

void swapObjects(GameObject& first, GameObject& second, Slide slide) {
    const auto motionOf = [&](Slide own) {
        return slide == own || slide == Slide::Both ? Motion::Swap : Motion::Jump;
    };
    showMove(first, first.cell(), second.cell(), motionOf(Slide::First));
    showMove(second, second.cell(), first.cell(), motionOf(Slide::Second));
    first.board().exchange(first, second);
}

void shiftBoard(Board& board, Cell position, Direction direction) {
    const Cell offset = Cell{}.towards(direction);
    if (offset.stepsTo({}) != 1) return;
    ObjectList line;
    for (GameObject* piece : board.objects())
        if (offset.x != 0 ? piece->cell().y == position.y : piece->cell().x == position.x)
            line.push_back(piece);

    for (GameObject* piece : line) {
        const Cell next = piece->cell() + offset;
        const Cell wrapped{(next.x + board.width()) % board.width(),
                           (next.y + board.height()) % board.height()};
        if (next == wrapped)
            moveObjectTo(*piece, next);
        else
            wrapObjectTo(*piece, wrapped, direction, direction);
    }
}

}  // namespace game::ObjectBreakerUtil
