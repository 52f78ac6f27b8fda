// How fast the board plays, and how hard a level is.
//
//     bench/board [--json]                       games per second, beside a bare loop as the yardstick
//     bench/board --pieces [--json]              moves per second with each piece and mode
//     bench/board --level 7 [--games 1000]       win rate, moves left and scores; also a file, or 1-20
//                 [--random] [--moves N] [--seed N] [--threads N] [--json]
//
// Run it from the root of the checkout: it reads content/ as it stands, so a changed level needs no packing.
#include "board/ai/AIBatch.h"
#include "board/definitions/LevelDef.h"
#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "support/ModeLevels.h"
#include "support/PieceLevels.h"
#include "support/ShippedLevels.h"

#include <chrono>
#include <cstdio>
#include <fstream>
#include <future>
#include <iostream>
#include <sstream>

using namespace game;
using rt::Value;

namespace {

constexpr int COLUMNS = 9, ROWS = 8, COLORS = 5, MOVES = 25;
constexpr int MANY_THREADS = 8;

// ---- the yardstick: bytes in an array, a random valid swap, lines of three, refill ----

class BareLoop {
public:
    explicit BareLoop(std::uint64_t seed) : _random(seed) {}

    int playGame() {
        int broken = 0;
        deal();
        for (int move = 0; move < MOVES; ++move) {
            while (!swapAtRandom()) deal();
            while (const int count = breakLines()) {
                broken += count;
                fallAndRefill();
            }
        }
        return broken;
    }

private:
    static constexpr int STRIDE = 16;
    static constexpr int key(int x, int y) { return (y + 2) * STRIDE + x + 2; }

    std::uint8_t anyColor() { return std::uint8_t(1 + _random.below(COLORS)); }

    bool inLine(int cell) const {
        const auto along = [&](int step) {
            const bool before = _cells[cell - step] == _cells[cell];
            const bool after = _cells[cell + step] == _cells[cell];
            return (before & after) | (before & (_cells[cell - 2 * step] == _cells[cell])) |
                   (after & (_cells[cell + 2 * step] == _cells[cell]));
        };
        return along(1) | along(STRIDE);
    }

    void deal() {
        _cells.fill(0);
        for (int y = 0; y < ROWS; ++y)
            for (int x = 0; x < COLUMNS; ++x) dealInto(key(x, y));
    }

    void dealInto(int cell) {
        _cells[cell] = anyColor();
        while (inLine(cell)) _cells[cell] = anyColor();
    }

    bool swapAtRandom() {
        FixedList<std::array<int, 2>, 2 * COLUMNS * ROWS> swaps;
        for (int y = 0; y < ROWS; ++y) {
            for (int x = 0; x < COLUMNS; ++x) {
                const int cell = key(x, y);
                for (const int other : {cell + 1, cell + STRIDE}) {
                    if (!_cells[other]) continue;
                    std::swap(_cells[cell], _cells[other]);
                    if (inLine(cell) | inLine(other)) swaps.push_back({cell, other});
                    std::swap(_cells[cell], _cells[other]);
                }
            }
        }
        if (swaps.empty()) return false;
        const auto [one, other] = _random.pick(swaps);
        std::swap(_cells[one], _cells[other]);
        return true;
    }

    int breakLines() {
        FixedList<int, COLUMNS * ROWS> broken;
        for (int y = 0; y < ROWS; ++y)
            for (int x = 0; x < COLUMNS; ++x)
                if (inLine(key(x, y))) broken.push_back(key(x, y));
        for (const int cell : broken) _cells[cell] = 0;
        return broken.size();
    }

    void fallAndRefill() {
        for (int x = 0; x < COLUMNS; ++x) {
            int filled = 0;
            for (int y = 0; y < ROWS; ++y)
                if (const std::uint8_t color = _cells[key(x, y)]) _cells[key(x, filled++)] = color;
            while (filled < ROWS) _cells[key(x, filled++)] = anyColor();
        }
    }

    std::array<std::uint8_t, STRIDE*(ROWS + 4)> _cells{};
    rt::Random _random;
};

void playBareGames(int games, int threads) {
    std::vector<std::future<long>> players;
    for (int thread = 0; thread < threads; ++thread) {
        players.push_back(std::async(std::launch::async, [=] {
            BareLoop loop(thread + 1);
            long broken = 0;
            for (int game = 0; game < games / threads; ++game) broken += loop.playGame();
            return broken;
        }));
    }
    for (std::future<long>& player : players) rt::require(player.get() > 0, "the bare loop broke nothing");
}

// ---- levels ----

Value readJson(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw rt::LoadError(path + " cannot be read; run this from the root of the checkout");
    std::ostringstream text;
    text << file.rdbuf();
    return rt::parseJson(text.str(), path);
}

std::shared_ptr<const BoardConfig> readConfig() {
    const Value features = readJson("content/config/FeaturesConfig.json");
    return std::make_shared<BoardConfig>(
        readJson("content/config/GameObjectConfig.json"), readJson("content/config/GameBoardConfig.json"),
        BoardFeatures{features["powerup_direction_change"].toBool(), features["minTargetForMorph"].toInt()});
}

// Its goal is out of reach, so that every game has all its moves.
Value plainLevel() {
    Value level = rt::parseJson(R"({
        "mode": "order_fulfillment",
        "colors": {"red": 1, "green": 1, "blue": 1, "yellow": 1, "purple": 1},
        "object_db": [{"type": "match_object", "color": "any"}],
        "goals": [{"type": "customer", "object_type": "match_object", "color": "red", "value": 9999}],
        "scores": [10000, 20000, 30000]})");
    level.set("width", COLUMNS).set("height", ROWS);
    level.set("limit", Value::array({Value::object({{"type", "move"}, {"value", MOVES}})}));
    for (int x = 0; x < COLUMNS; ++x)
        for (int y = 0; y < ROWS; ++y) level.set({"objects", Cell{x, y}.position()}, 0);
    return level;
}

// All of a file, or the game's "7" or "1-20".
std::map<int, Value> levelsToMeasure(const std::string& wanted) {
    std::map<int, Value> levels;
    if (wanted.ends_with(".json")) {
        const Value document = readJson(wanted);
        for (const auto& [id, level] : document.members()) levels[Value(id).toInt()] = level;
        return levels;
    }
    int first = 0, last = 0;
    std::sscanf(wanted.c_str(), "%d-%d", &first, &last);
    levels = test::shippedLevels();
    std::erase_if(levels, [&](const auto& level) {
        return level.first < first || level.first > std::max(first, last);
    });
    if (levels.empty()) throw rt::LoadError("there is no level " + wanted);
    return levels;
}

// ---- speed ----

double cpuSeconds() {
    return double(std::clock()) / CLOCKS_PER_SEC;
}

double wallSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

struct Runner {
    double (*clock)();
    int games;
    std::function<void(int games)> play;
    double best = 0;  // games a second
};

// Whatever else runs on the machine can only slow a round down, so the best one counts; and the runners take
// turns, so that a slow spell does not fall on one of them alone.
void race(std::initializer_list<Runner*> runners) {
    constexpr int ROUNDS = 16;
    for (int round = 0; round < ROUNDS; ++round) {
        for (Runner* runner : runners) {
            const double start = runner->clock();
            runner->play(runner->games);
            runner->best = std::max(runner->best, runner->games / (runner->clock() - start));
        }
    }
}

Value measureSpeed() {
    const auto level = LevelPlan::of(plainLevel(), readConfig());
    const auto board = [&level](AIStyle style, int threads) {
        return [=](int games) { AIBatch{level, games, style, threads}.play(); };
    };
    const auto bare = [](int threads) { return [=](int games) { playBareGames(games, threads); }; };

    Runner random{cpuSeconds, 800, board(AIStyle::Random, 1)};
    Runner weighing{cpuSeconds, 300, board(AIStyle::Weighing, 1)};
    Runner yardstick{cpuSeconds, 3200, bare(1)};
    Runner manyRandom{wallSeconds, 6400, board(AIStyle::Random, MANY_THREADS)};
    Runner manyYardsticks{wallSeconds, 25600, bare(MANY_THREADS)};
    race({&random, &yardstick, &weighing, &manyRandom, &manyYardsticks});

    const std::vector<AIGameResult> alone = AIBatch{level, 200}.play();
    const bool same = alone == AIBatch{level, 200, AIStyle::Weighing, MANY_THREADS}.play();
    const auto hundredths = [](double number) { return std::round(number * 100) / 100; };
    return Value::object({
        {"games_per_second", std::lround(random.best)},
        {"weighing_games_per_second", std::lround(weighing.best)},
        {"bare_loop_games_per_second", std::lround(yardstick.best)},
        {"share_of_bare_loop", hundredths(random.best / yardstick.best)},
        {"eight_thread_gain", hundredths(manyRandom.best / random.best)},
        {"bare_loop_eight_thread_gain", hundredths(manyYardsticks.best / yardstick.best)},
        {"same_games_on_eight_threads", same},
    });
}

double movesPerSecond(const std::shared_ptr<const LevelPlan>& level) {
    constexpr int MOVES_A_ROUND = 4000;
    const auto game = std::make_unique<GameController>();
    game->loadLevel(level);
    const double start = cpuSeconds();
    int moves = 0;
    for (std::uint64_t seed = 1; moves < MOVES_A_ROUND; ++seed) {
        game->resetForReplay(seed);
        AIPlayer(*game, AIStyle::Random).aiPlayOneGame();
        moves += std::max(game->matchManager().finalMove(), 1);
    }
    return moves / (cpuSeconds() - start);
}

Value measurePieces() {
    constexpr int ROUNDS = 8;
    std::map<std::string, Value> levels = test::pieceLevels();
    levels.insert({{"plain", test::plainLevel()},
                   {"busiest", test::busiestLevel()},
                   {"mode_boss", test::bossLevel()},
                   {"mode_fire", test::fireLevel()},
                   {"mode_runner", test::runnerLevel()},
                   {"mode_path", test::pathLevel()}});
    const auto config = readConfig();
    std::map<std::string, double> best;
    for (int round = 0; round < ROUNDS; ++round)
        for (const auto& [name, level] : levels)
            best[name] = std::max(best[name], movesPerSecond(LevelPlan::of(level, config)));

    Value report = Value::object();
    for (const auto& [name, speed] : best)
        report.set(name, Value::object({{"moves_per_second", std::lround(speed)},
                                        {"percent_of_plain", std::lround(100 * speed / best["plain"])}}));
    return report;
}

// ---- difficulty ----

struct Options {
    std::string level;
    AIBatch batch{.games = 1000, .threads = 2};
    int moves = 0;
    bool pieces = false, json = false;
};

Value percentiles(std::vector<int> numbers) {
    std::ranges::sort(numbers);
    Value result = Value::object();
    if (numbers.empty()) return result;
    for (const int percent : {10, 25, 50, 75, 90})
        result.set(std::string("p").append(std::to_string(percent)),
                   numbers[(numbers.size() - 1) * percent / 100]);
    return result;
}

Value summarize(const std::vector<AIGameResult>& results) {
    std::vector<int> movesLeft, scores, percentDone;
    std::array<int, 4> stars{};
    int shuffles = 0, directFails = 0;
    for (const AIGameResult& result : results) {
        shuffles += result.shuffleCount;
        directFails += result.directFail;
        if (!result.state) {
            percentDone.push_back(int(100 * result.goalsLeft));
            continue;
        }
        movesLeft.push_back(result.movesLeft);
        scores.push_back(result.score);
        ++stars[std::min(result.stars, 3)];
    }
    const auto perGame = [&](double count) {
        return std::round(1000 * count / double(results.size())) / 1000;
    };
    return Value::object({
        {"games", results.size()},
        {"win_rate", perGame(double(scores.size()))},
        {"moves_left_when_won", percentiles(movesLeft)},
        {"score_when_won", percentiles(scores)},
        {"wins_by_stars", Value::array({stars[0], stars[1], stars[2], stars[3]})},
        {"percent_done_when_lost", percentiles(percentDone)},
        {"shuffles_per_game", perGame(shuffles)},
        {"lost_without_a_move", perGame(directFails)},
    });
}

Value measureLevel(int id, const Value& record, Options options,
                   const std::shared_ptr<const BoardConfig>& config) {
    LevelDef level = readLevel(record);
    if (options.moves > 0) level.setMoves(options.moves);
    options.batch.level = LevelPlan::of(level, config);

    const double start = cpuSeconds();
    const Value summary = summarize(options.batch.play());
    Value report = Value::object({{"level", id}, {"moves", level.moves()}});
    for (const auto& [name, value] : summary.members()) report.set(name, value);
    return report.set("games_per_second", std::lround(options.batch.games / (cpuSeconds() - start)));
}

Options readOptions(std::span<char*> arguments) {
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string name = arguments[i];
        const auto text = [&] { return std::string(++i < arguments.size() ? arguments[i] : ""); };
        const auto count = [&] { return std::max(std::atoi(text().c_str()), 1); };
        if (name == "--json")
            options.json = true;
        else if (name == "--pieces")
            options.pieces = true;
        else if (name == "--random")
            options.batch.style = AIStyle::Random;
        else if (name == "--level")
            options.level = text();
        else if (name == "--games")
            options.batch.games = count();
        else if (name == "--threads")
            options.batch.threads = count();
        else if (name == "--seed")
            options.batch.firstSeed = count();
        else if (name == "--moves")
            options.moves = count();
        else
            throw rt::LoadError(
                "usage: board [--json] [--pieces] [--level 7|1-20|file.json [--games N] [--random] "
                "[--moves N] [--seed N] [--threads N]]");
    }
    return options;
}

void print(const Value& report, const Options& options) {
    if (options.json) {
        std::cout << rt::toJson(report) << std::endl;
        return;
    }
    for (const auto& [name, value] : report.members())
        std::printf("%-30s %s\n", name.c_str(), rt::toJson(value).c_str());
    std::cout << std::endl;
}

}  // namespace

int main(int count, char** arguments) try {
    const Options options = readOptions({arguments + 1, arguments + count});
    if (options.level.empty()) {
        print(options.pieces ? measurePieces() : measureSpeed(), options);
        return 0;
    }
    const auto config = readConfig();
    for (const auto& [id, record] : levelsToMeasure(options.level))
        print(measureLevel(id, record, options, config), options);
} catch (const rt::LoadError& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
