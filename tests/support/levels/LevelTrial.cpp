/*
 * Plays a level with automatic players, then again without each kind of piece, to see which kinds
 * change the results. Each Player owns a running tally and plays only the games it still lacks, so
 * the games with the full level are shared by all comparisons. A quick check for identical endings
 * comes first, and the statistical one, which plays more games the closer the call, runs only if
 * that check finds a difference.
 */
#include "support/levels/LevelTrial.h"

#include "support/levels/LevelPieces.h"

#include <cmath>

namespace test {
namespace {

using game::AIStyle;

// Doubling from 500 gives rounds of 500, 1000, 2000, 4000 and 8000 games.
constexpr int FIRST_GAMES = 500, MOST_GAMES = 8000;

// A piece matters if, without it, the percentage of wins or the moves that a win takes change by more than
// this. The middling player's results vary more by chance.
struct Notice {
    // Percentage points of wins, and moves for each win.
    double points, moves;
};
constexpr Notice CAREFUL{2, 2}, MIDDLING{4, 2};

// The results of one automatic player. Games are played only when they are needed.
class Player {
public:
    Player(std::shared_ptr<const game::LevelPlan> level, AIStyle style, const TrialOptions& options)
        : _level(std::move(level)), _style(style), _options(options) {}

    // Raises the tally to at least this many games. after(0) just reads it, and the result may
    // hold more games than were asked for.
    const Tally& after(int games) {
        if (games <= _tally.played) return _tally;
        const int moves = _level->limit.empty() ? 0 : _level->limit.front().value;
        // The seed moves on with the games played: with seed 1, a batch that follows 500 games
        // starts from 501 instead of from 1 again.
        const game::AIBatch batch{_level, games - _tally.played, _style, _options.threads,
                                  _options.seed + std::uint64_t(_tally.played)};
        for (const game::AIGameResult& game : batch.play()) {
            ++_tally.played;
            if (!game.state) continue;
            const int taken = moves - game.movesLeft;
            ++_tally.won;
            // With a limit of 30 moves, a win is calm from 15 moves left, and close with 1 or 0
            // left.
            _tally.calm += 2 * game.movesLeft >= moves;
            _tally.close += game.movesLeft <= 1;
            _tally.movesOfWins += taken;
            _tally.squaredMovesOfWins += taken * taken;
        }
        return _tally;
    }

private:
    std::shared_ptr<const game::LevelPlan> _level;
    AIStyle _style;
    const TrialOptions& _options;
    Tally _tally;
};

// Ignores the scores, because some pieces only give points.
bool endAlike(const std::shared_ptr<const game::LevelPlan>& one,
              const std::shared_ptr<const game::LevelPlan>& other, const TrialOptions& options) {
    // Both levels are played from the same seed, so the games can be compared pair by pair. A
    // single pair that differs is enough to end the check.
    const auto play = [&](const auto& level) {
        return game::AIBatch{level, 200, AIStyle::Weighing, options.threads, options.seed}.play();
    };
    return std::ranges::equal(play(one), play(other), [](const auto& a, const auto& b) {
        return a.state == b.state && a.movesLeft == b.movesLeft && a.goals == b.goals;
    });
}

// Plays more games until chance can hardly change the answer.
bool notices(Player& usual, Player& without, Notice notice) {
    for (int games = FIRST_GAMES;; games *= 2) {
        const Tally &one = usual.after(games), &other = without.after(games);
        const double points = 100 * std::abs(one.rate() - other.rate());
        const double moves =
            one.won && other.won ? std::abs(one.movesAWinTakes() - other.movesAWinTakes()) : 0;
        // Two standard errors, in percentage points. Rates of 60% and 55% after 500 games each
        // have a slack of about 6.2, so the difference of 5 is neither above the limit of 2 nor
        // below it, and another round follows. After 4000 games each the slack is about 2.2, and 5
        // - 2.2 is above 2.
        const double pointsSlack = 200 * std::hypot(one.rateError(), other.rateError());
        const double movesSlack = 2 * std::hypot(one.movesError(), other.movesError());
        if (points - pointsSlack > notice.points || moves - movesSlack > notice.moves) return true;
        const bool isClear = points + pointsSlack < notice.points && moves + movesSlack < notice.moves;
        if (isClear || games >= MOST_GAMES) return points >= notice.points || moves >= notice.moves;
    }
}

}  // namespace

double Tally::rateError() const {
    // Without the added win and loss, 0 wins in 500 games would have an error of 0 and pass for
    // certain.
    const double rate = (won + 1.0) / (played + 2.0);  // never exactly 0 or 1
    return std::sqrt(rate * (1 - rate) / std::max(played, 1));
}

double Tally::movesError() const {
    if (won == 0) return 0;
    const double mean = movesAWinTakes();
    // Wins in 10 and 14 moves have a mean of 12 and a variance of 148 - 144 = 4, so the error is
    // sqrt(4 / 2), about 1.4. The lower bound of 0 keeps a rounding error from reaching the square
    // root as a negative number.
    return std::sqrt(std::max(double(squaredMovesOfWins) / won - mean * mean, 0.0) / won);
}

LevelTrial LevelTrial::of(const rt::Value& level, std::shared_ptr<const game::BoardConfig> config,
                          TrialOptions options) {
    const auto plan = game::LevelPlan::of(level, config);
    Player careful(plan, AIStyle::Weighing, options), middling(plan, AIStyle::Middling, options);
    careful.after(options.games);
    middling.after(options.games / 2);
    LevelTrial trial;
    for (const std::string& kind : options.pieces ? kindsToMiss(level) : std::set<std::string>{}) {
        const auto rest = game::LevelPlan::of(withoutKind(level, kind), config);
        if (endAlike(plan, rest, options)) {
            trial.withoutKinds[kind].inert = true;
            continue;
        }
        Player carefulWithout(rest, AIStyle::Weighing, options),
            middlingWithout(rest, AIStyle::Middling, options);
        // The middling player is asked only if the careful one notices nothing, which saves its
        // games.
        const bool missed =
            notices(careful, carefulWithout, CAREFUL) || notices(middling, middlingWithout, MIDDLING);
        trial.withoutKinds[kind] = {carefulWithout.after(0), middlingWithout.after(0), missed};
    }
    // Read after the loop, since the comparisons may have raised these tallies above the games
    // played at the start.
    trial.careful = careful.after(0);
    trial.middling = middling.after(0);
    trial.random = Player(plan, AIStyle::Random, options).after(options.games / 2);
    return trial;
}

}  // namespace test
