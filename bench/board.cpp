// How fast the board plays, and how hard a level is.
//
//     bench/board [--json]                       games per second, beside those of a minimal match-3 game
//     bench/board --pieces [--json]              moves per second with each piece and mode
//     bench/board --level 41,88 [--write]        the levels' win rates and faults; also 1-20, all or a file
//     bench/board --level 7 --details            its scores, and how far lost games came
//     bench/board --report                       all worlds and known faults, as last written
//     bench/board --explore [--level 141]        after random moves, can each game still be won?
//
// --level also takes --games, --threads, --seed and --moves. --write puts the figures into the table of
// content/levels/README.md, and removes mended faults from content/levels/exceptions.txt. Run it from the
// root of the checkout: it reads content/ itself, so a changed level needs no packing.
#include "board/ai/AIBatch.h"
#include "board/definitions/LevelDef.h"
#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "support/ModeLevels.h"
#include "support/PieceLevels.h"
#include "support/ShippedLevels.h"
#include "support/levels/Explorer.h"
#include "support/levels/LevelRules.h"
#include "support/levels/LevelTrial.h"

#include <chrono>
#include <cstdio>
#include <fstream>
#include <future>
#include <iostream>
#include <sstream>
#include <thread>

using namespace game;
using rt::Value;

namespace {

constexpr int COLUMNS = 9, ROWS = 8, COLORS = 5, MOVES = 25;
constexpr int MANY_THREADS = 8;

// ---- the yardstick: the simplest match-3 game, on an array of bytes ----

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

// The goal cannot be reached, so every game plays all its moves.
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

// `wanted` is a file of levels, or names levels of the game: "7", "1-20", "41,88" or "all".
test::Levels levelsCalled(const std::string& wanted) {
    test::Levels levels;
    if (wanted.ends_with(".json")) {
        const Value document = readJson(wanted);
        for (const auto& [id, level] : document.members())
            levels[Value(id).toInt()] = Value(level).set("numericId", Value(id).toInt());
        return levels;
    }
    const test::Levels shipped = test::shippedLevels();
    if (wanted == "all") return shipped;
    std::istringstream list(wanted);
    for (std::string range; std::getline(list, range, ',');) {
        int first = 0, last = 0;
        std::sscanf(range.c_str(), "%d-%d", &first, &last);
        const auto end = shipped.upper_bound(std::max(first, last));
        if (shipped.lower_bound(first) == end) throw rt::LoadError("there is no level " + range);
        levels.insert(shipped.lower_bound(first), end);
    }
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

// Other programs can only slow a round down, so the best round counts. The runners take turns, so that a busy
// moment does not slow only one of them.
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
    int games = 4000, threads = int(std::thread::hardware_concurrency()), moves = 0, seed = 1;
    bool details = false, random = false, write = false, report = false, pieces = false, json = false;
    bool explore = false;
};

test::Levels levelsToMeasure(const Options& options) {
    test::Levels levels = levelsCalled(options.level);
    if (options.moves > 0)
        for (auto& [id, level] : levels)
            level.set("limit", Value::array({Value::object({{"type", "move"}, {"value", options.moves}})}));
    return levels;
}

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

Value detailsOf(const Value& record, const Options& options,
                const std::shared_ptr<const BoardConfig>& config) {
    const AIBatch batch{LevelPlan::of(record, config), options.games,
                        options.random ? AIStyle::Random : AIStyle::Weighing, options.threads,
                        std::uint64_t(options.seed)};
    const double start = cpuSeconds();
    const Value summary = summarize(batch.play());
    Value report = Value::object({{"level", record["numericId"]}, {"moves", record["limit"][0]["value"]}});
    for (const auto& [name, value] : summary.members()) report.set(name, value);
    return report.set("games_per_second", std::lround(options.games / (cpuSeconds() - start)));
}

// ---- verdicts ----

void printTrial(const Value& level, const test::LevelTrial& trial, const test::LevelFigures& figures,
                const std::vector<test::LevelFault>& faults, const std::set<std::string>& known) {
    std::printf("%d %s: the careful player wins %d%%, the middling one %d%%, luck %d%%\n",
                level["numericId"].toInt(), level["title"].toString().c_str(), figures.careful,
                figures.middling, figures.random);
    std::printf(
        "    a win takes %d of %d moves; %d%% are won with half of them unused, %d%% in the last two\n",
        figures.taken, figures.moves, figures.calm, figures.close);
    for (const auto& [kind, without] : trial.withoutKinds) {
        std::printf("    without %s: ", kind.c_str());
        if (without.inert) {
            std::puts("every game ends the same way; IT MAKES NO DIFFERENCE");
            continue;
        }
        std::printf("careful %.1f%% (not %.1f), %.1f moves (not %.1f)", 100 * without.careful.rate(),
                    100 * trial.careful.rate(), without.careful.movesAWinTakes(),
                    trial.careful.movesAWinTakes());
        if (without.middling.played > 0)
            std::printf("; middling %.1f%% (not %.1f)", 100 * without.middling.rate(),
                        100 * trial.middling.rate());
        std::puts(without.missed ? "" : "; IT HARDLY MATTERS");
    }
    for (const auto& [name, text] : faults)
        std::printf("  ! %s%s\n", text.c_str(), known.contains(name) ? "" : "  [NEW]");
    if (faults.empty()) std::puts("  Good as it is.");
    std::fflush(stdout);
}

// Removes the lines of content/levels/exceptions.txt whose faults have been mended.
void strikeOutWhatIsMended() {
    std::set<std::string> mended = test::knownFaults();
    for (const test::LevelFault& fault : test::allFaults(test::shippedLevels(), test::LevelTable::read()))
        mended.erase(fault.name);
    for (const std::string& name : mended) std::printf("Mended: %s\n", name.c_str());
    test::strikeOut(mended);
}

void tryLevels(const Options& options, const std::shared_ptr<const BoardConfig>& config) {
    if (options.write && (options.level.ends_with(".json") || options.moves > 0))
        throw rt::LoadError(
            "only the game's own levels, with their own moves, can be written into the table");
    const test::LevelShapes shapes = test::shapesOf(test::shippedLevels());
    const std::set<std::string> known = test::knownFaults();
    const test::TrialOptions trials{options.games, options.threads, std::uint64_t(options.seed),
                                    options.moves == 0};
    for (const auto& [id, level] : levelsToMeasure(options)) {
        const auto trial = test::LevelTrial::of(level, config, trials);
        const auto figures = test::LevelFigures::of(level, trial);
        printTrial(level, trial, figures, test::faultsOf(level, figures, shapes), known);
        if (!options.write) continue;
        test::LevelTable table = test::LevelTable::read();  // read again, as another run may have changed it
        table.put(level, figures);
        table.write();
    }
    if (options.write) strikeOutWhatIsMended();
}

// ---- all levels at once, from the table ----

void printWorlds(const test::LevelTable& table) {
    std::puts("World  careful  middling  luck  half unused  last two moves");
    for (int world = 1; world <= 10; ++world) {
        test::LevelFigures sum;
        for (int id = 20 * world - 19; id <= 20 * world; ++id) {
            const test::LevelFigures& row = table.rows().at(id);
            sum.careful += row.careful;
            sum.middling += row.middling;
            sum.random += row.random;
            sum.calm += row.calm;
            sum.close += row.close;
        }
        std::printf("%5d %7d%% %8d%% %4d%% %11d%% %14d%%\n", world, sum.careful / 20, sum.middling / 20,
                    sum.random / 20, sum.calm / 20, sum.close / 20);
    }
}

void printReport() {
    const test::Levels levels = test::shippedLevels();
    const test::LevelTable table = test::LevelTable::read();
    printWorlds(table);
    const std::set<std::string> known = test::knownFaults();
    const std::vector<test::LevelFault> faults = test::allFaults(levels, table);
    std::printf("\n%zu faults\n", faults.size());
    for (const auto& [name, text] : faults)
        std::printf("%-24s %s%s\n", name.c_str(), text.c_str(), known.contains(name) ? "" : "  [NEW]");
}

// ---- play without a plan ----

bool exploreLevels(Options options) {
    if (options.level.empty()) options.level = "all";
    const auto config = readConfig();
    test::Exploration sum;
    std::size_t faults = 0;
    for (const auto& [id, level] : levelsToMeasure(options)) {
        const test::Exploration result = test::explore(LevelPlan::of(level, config), options.games,
                                                       options.threads, std::uint64_t(options.seed));
        for (const std::string& fault : result.faults) std::printf("level %d, %s\n", id, fault.c_str());
        std::fflush(stdout);
        sum.games += result.games;
        sum.won += result.won;
        sum.lostAtOnce += result.lostAtOnce;
        sum.moves += result.moves;
        faults += result.faults.size();
    }
    std::printf("%d games with %ld moves: %d won, %d lost at once, %zu faults\n", sum.games, sum.moves,
                sum.won, sum.lostAtOnce, faults);
    return faults == 0;
}

constexpr const char* USAGE =
    "usage: board [--json]                       games a second\n"
    "       board --pieces [--json]              moves a second with each piece\n"
    "       board --level 7|41,88|1-20|all|my.json [--games N] [--threads N] [--moves N] [--seed N]\n"
    "             [--write]                      writes into the table of content/levels/README.md\n"
    "             [--details [--random] [--json]]  prints scores, and how far lost games came\n"
    "       board --report                       all worlds and faults, from that table\n"
    "       board --explore [--level ...] [--games N] [--threads N] [--seed N]\n"
    "                                            random moves and tools: can each game still be won?\n";

Options readOptions(std::span<char*> arguments) {
    Options options;
    const std::map<std::string, bool*> switches{
        {"--json", &options.json},      {"--pieces", &options.pieces}, {"--details", &options.details},
        {"--random", &options.random},  {"--write", &options.write},   {"--report", &options.report},
        {"--explore", &options.explore}};
    const std::map<std::string, int*> numbers{{"--games", &options.games},
                                              {"--threads", &options.threads},
                                              {"--seed", &options.seed},
                                              {"--moves", &options.moves}};
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string name = arguments[i];
        if (const auto found = switches.find(name); found != switches.end()) {
            *found->second = true;
            continue;
        }
        const std::string value = ++i < arguments.size() ? arguments[i] : "";
        if (const auto found = numbers.find(name); found != numbers.end())
            *found->second = std::max(std::atoi(value.c_str()), 1);
        else if (name == "--level" && !value.empty())
            options.level = value;
        else
            throw rt::LoadError(USAGE);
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
    if (options.report) {
        printReport();
    } else if (options.explore) {
        return exploreLevels(options) ? 0 : 1;
    } else if (options.level.empty()) {
        print(options.pieces ? measurePieces() : measureSpeed(), options);
    } else if (options.details) {
        const auto config = readConfig();
        for (const auto& [id, level] : levelsToMeasure(options))
            print(detailsOf(level, options, config), options);
    } else {
        tryLevels(options, readConfig());
    }
} catch (const rt::LoadError& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
