#include "board/ai/AIPlayer.h"

#include "board/session/GameController.h"
#include "data/Value.h"

namespace game {
namespace {

// Ends a game whose moves are not counted (see Board::freeMove), which would never end otherwise.
constexpr int MOST_UNCOUNTED_MOVES = 1000;

}  // namespace

AIPlayer::AIPlayer(GameController& game, AIStyle style)
    : _game(game), _style(style), _random(rt::Random(~game.board().options().seed).next()) {}

bool AIPlayer::makeMove() {
    Board& board = _game.board();
    if (!board.interactable()) return false;
    const std::optional<Move> move = board.boardMoveMaker().getAIMove(_random, nextStyle());
    if (!move) board.noMoves();
    return !move || board.swipe(*move);
}

AIStyle AIPlayer::nextStyle() {
    if (_style != AIStyle::Middling) return _style;
    return _moves++ % 2 ? AIStyle::Weighing : AIStyle::Random;
}

AIGameResult AIPlayer::aiPlayOneGame() {
    _game.board().start();
    _game.advanceTime();
    const MatchManager& match = _game.matchManager();
    for (int swipes = 0; swipes - match.move() < MOST_UNCOUNTED_MOVES && makeMove(); ++swipes)
        _game.advanceTime();
    return result();
}

AIGameResult AIPlayer::result() const {
    const Board& board = _game.board();
    const MatchManager& match = board.matchManager();
    AIGameResult result{
        .level = board.level().numericId,
        .state = match.complete(),
        .movesLeft = match.complete() ? match.finalMovesLeft() : 0,
        .score = board.score(),
        .stars = board.getStars(),
        .shuffleCount = board.getShuffles(),
        .directFail = match.gameState() == GameState::SHUFFLE_FAIL,
    };
    if (result.state) return result;

    IObjectiveManager& objective = board.objectiveManager();
    result.goalsLeft = objective.calculateGoalsRemainingRatio();
    result.modeDetails = objective.goalDetails();
    if (result.modeDetails.empty()) result.ordersLeft = objective.requirementGoalsLeft();
    for (std::size_t i = 0; i < board.goals.size(); ++i)
        if (const LevelRequirementDef& goal = board.goals[i]; !goal.isComplete())
            result.goals.push_back({int(i), goal.object_type, goal.color, goal.left()});
    return result;
}

rt::Value AIGameResult::toValue() const {
    rt::Value details = rt::Value::object();
    for (const auto& [name, count] : modeDetails) details.set(name, count);
    for (const auto& [name, count] : ordersLeft) details.set({"ordersLeft", name}, count);
    for (const GoalLeft& left : goals) {
        const std::string number = std::to_string(left.goal);
        details.set("object_type_" + number, left.object_type.text());
        if (left.color != Color::NONE) details.set("color_" + number, nameOf(left.color));
        details.set("numLeft_" + number, left.numLeft);
    }
    return rt::Value::object({
        {"level", level},
        {"state", state},
        {"movesLeft", movesLeft},
        {"score", score},
        {"shuffleCount", shuffleCount},
        {"goalsLeft", state ? 0 : int(100 - 100 * goalsLeft)},
        {"goalDetails", details},
    });
}

}  // namespace game
