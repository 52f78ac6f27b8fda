// Is there a place in the game from which nothing leads on?
//
//     ways                              explores all roads (see Start.h) for an hour
//     ways carts lost "without hearts"  only the roads, moments and circumstances whose names contain these
//
// At each place a player can do one of many things. This program does them all: wherever the game waits for
// the player, the process forks. The copy taps one button, waits until nothing moves any more, and goes on
// from there in the same way. Then the original, which has waited meanwhile, sends a copy to the next button.
// Two places are the same if they show the same popups with the same buttons. In each place everything is
// tried once, after the shortest way that led there. All ways of two deeds come first, then those of four,
// and so on until the time is up.
//
// A way ends at home or on a board that no popup or lesson covers. A dead end is a place where all has been
// tried, and from which no way came to such an end. These are faults, too: home does not react to the level
// button, or a board to a swipe; the game hangs or crashes; or it leaves the player before an empty board for
// some seconds (see GameMainScreen::whenNothingFollows). The shortest way to each dead end and each fault is
// printed; --follow repeats it.
//
// Start.cpp lists the roads. It takes the events from tests/support/HomecomingsTable.cpp, and the lessons and
// cards from content/config/tutorial. Lessons and cards are switched off on all roads but their own.
#include "Explorer.h"

#include "support/Homecomings.h"
#include "support/TempFolder.h"

#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <iostream>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using Clock = ways::Explorer::Clock;

constexpr const char* USAGE =
    "usage: ways [--minutes N] [--processes N] [--seed N] [ROAD [MOMENT [CIRCUMSTANCE]]]\n"
    "       ways --follow WAY ROAD MOMENT CIRCUMSTANCE\n"
    "       ways --twice [--minutes N] ...\n"
    "       ways --list\n"
    "\n"
    "  ROAD, MOMENT and CIRCUMSTANCE are parts of the names that --list shows.\n"
    "  N processes work at a time (4), for N minutes (60). Another seed tries other ways first, if\n"
    "  there is not enough time for all.\n"
    "  --twice looks for what a tap, a swipe or a press of the back key too many costs the player.\n"
    "  --follow repeats a way that was printed, and saves a picture of each place in build/ways.\n";

struct Options {
    double minutes = 60;
    int processes = 4;
    std::uint64_t seed = 1;
    bool list = false, twice = false;
    std::string way;
    std::string pictures = std::filesystem::absolute("build/ways");
    std::vector<std::string_view> parts;

    bool asksFor(std::size_t word, std::string_view name) const {
        return parts.size() <= word || name.find(parts[word]) != name.npos;
    }
};

std::optional<Options> readOptions(std::span<char*> words) {
    Options options;
    for (auto word = words.begin(); word != words.end(); ++word) {
        const std::string_view option = *word;
        if (!option.starts_with("--"))
            options.parts.push_back(option);
        else if (option == "--list")
            options.list = true;
        else if (option == "--twice")
            options.twice = true;
        else if (++word == words.end())
            return std::nullopt;
        else if (option == "--minutes")
            options.minutes = std::atof(*word);
        else if (option == "--processes")
            options.processes = std::atoi(*word);
        else if (option == "--follow")
            options.way = *word;
        else if (option == "--seed")
            options.seed = std::uint64_t(std::atoll(*word));
        else
            return std::nullopt;
    }
    const bool isSound = options.minutes > 0 && options.processes > 0 && options.parts.size() <= 3;
    return isSound ? std::optional(options) : std::nullopt;
}

// ---- what all processes share ----

struct Account {
    std::atomic<int> steps, finds;
    ways::Explorer::Tried tried;
};

Account& account = *static_cast<Account*>(
    mmap(nullptr, sizeof(Account), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));

void report(const std::string& road, const ways::Find& find) {
    ++account.finds;
    std::cout << road + ": " + find.what + "\n    after " + (find.way.empty() ? "nothing" : find.way) + "\n"
              << std::flush;
}

// Whatever the game does, this process ends with the program, and cannot fill the memory or the disk.
void setLimits() {
    constexpr rlim_t GIGABYTE = 1u << 30;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    for (const auto& [what, most] :
         {std::pair{RLIMIT_DATA, 2 * GIGABYTE}, {RLIMIT_FSIZE, GIGABYTE / 8}, {RLIMIT_CORE, 0}}) {
        const rlimit limit{most, most};
        setrlimit(what, &limit);
    }
}

// ---- one road ----

constexpr unsigned MOST_SECONDS_TO_A_BEGINNING = 300;

void explore(const ways::Road& road, const Options& options, Clock::time_point end) {
    struct Walk {
        ways::Moment moment;
        const ways::Circumstance* circumstance;
        std::string name;
    };
    std::vector<Walk> walks;
    for (const ways::Moment& moment : ways::momentsOn(road))
        for (const ways::Circumstance& circumstance : ways::CIRCUMSTANCES)
            if (options.asksFor(1, moment.name) && options.asksFor(2, circumstance.name))
                walks.push_back(
                    {moment, &circumstance, road.name + ", " + moment.name + ", " + circumstance.name});
    if (walks.empty()) return;

    alarm(MOST_SECONDS_TO_A_BEGINNING);
    test::Player game(ways::optionsFor(road));
    ways::prepare(game, road);
    const auto isInTheLevel = [](const Walk& walk) { return walk.moment.isInTheLevel; };
    std::ranges::stable_partition(walks, std::not_fn(isInTheLevel));
    for (std::size_t i = 0; i < walks.size(); ++i) {
        const Walk& walk = walks[i];
        alarm(MOST_SECONDS_TO_A_BEGINNING);
        if (isInTheLevel(walk) && !game.shows("board")) test::walkToTheLevel(game, road.door);
        if (!options.way.empty())
            return ways::Explorer(game, road, *walk.circumstance, {end, options.seed, account.steps})
                .follow(walk.moment, options.way, options.pictures);
        const Clock::duration left = end - Clock::now();
        if (left.count() <= 0) return;
        const ways::Explorer::Limits limits{Clock::now() + left / (walks.size() - i), options.seed,
                                            account.steps, options.twice ? &account.tried : nullptr};
        for (const ways::Find& find :
             ways::Explorer(game, road, *walk.circumstance, limits).explore(walk.moment))
            report(walk.name, find);
    }
}

// Explores the road in a process of its own, as the game's services are global.
pid_t send(const ways::Road& road, const Options& options, Clock::time_point end, const std::string& folder) {
    std::cout << std::flush;
    const pid_t process = fork();
    if (process != 0) return process;
    setLimits();
    if (!std::freopen("/dev/null", "w", stderr)) _exit(1);  // hides the game's log
    std::filesystem::create_directory(folder);
    std::filesystem::current_path(folder);
    try {
        explore(road, options, end);
    } catch (const std::exception& error) {
        report(road.name, {.what = error.what(), .way = "the way to its beginning"});
    }
    _exit(0);
}

// ---- all roads ----

Clock::duration partOf(Clock::duration time, double share) {
    return std::chrono::duration_cast<Clock::duration>(time * share);
}

// Explores `processes` roads at a time, each for its share of the time left. An interrupt ends them all.
void exploreAll(const std::vector<ways::Road>& roads, const Options& options,
                const test::TempFolder& folder) {
    const auto end = Clock::now() + partOf(std::chrono::minutes(1), options.minutes);
    std::map<pid_t, std::string> walked;
    const auto finishOne = [&walked] {
        int status = 0;
        const pid_t road = wait(&status);
        if (status != 0 && walked.contains(road))
            report(walked[road], {.what = "the game hangs or crashes", .way = "the way to a beginning"});
        walked.erase(road);
        return road > 0;
    };
    bool goesOn = true;
    for (std::size_t i = 0; i < roads.size() && goesOn; ++i) {
        while (goesOn && std::ssize(walked) >= options.processes) goesOn = finishOne();
        if (!goesOn) break;
        const double share = std::min(1.0, options.processes / double(roads.size() - i));
        const auto itsEnd = Clock::now() + partOf(end - Clock::now(), share);
        walked[send(roads[i], options, itsEnd, folder / std::to_string(i))] = roads[i].name;
    }
    while (goesOn && !walked.empty()) goesOn = finishOne();
    for (const auto& [road, name] : walked) kill(road, SIGKILL);
    while (wait(nullptr) > 0) {
    }
}

void list() {
    for (const ways::Road& road : ways::roads()) {
        std::cout << road.name << ":";
        for (const ways::Moment& moment : ways::momentsOn(road)) std::cout << " " << moment.name << ",";
        std::cout << "\n";
    }
    std::cout << "\neach of them";
    for (const ways::Circumstance& circumstance : ways::CIRCUMSTANCES)
        std::cout << " " << circumstance.name << ",";
    std::cout << "\n";
}

}  // namespace

int main(int argc, char** argv) {
    const std::optional<Options> options = readOptions(std::span(argv, std::size_t(argc)).subspan(1));
    if (!options) return std::cerr << USAGE, 2;
    if (options->list) return list(), 0;
    testing::InitGoogleTest();
    testing::TestEventListeners& listeners = testing::UnitTest::GetInstance()->listeners();
    delete listeners.Release(listeners.default_result_printer());
    struct sigaction stop {};  // does nothing, but lets a signal interrupt wait()
    stop.sa_handler = [](int) {};
    for (const int signal : {SIGINT, SIGTERM}) sigaction(signal, &stop, nullptr);
    prctl(PR_SET_CHILD_SUBREAPER, 1);  // copies whose original has died are waited for here

    setenv("TMPDIR", "/dev/shm", 0);  // each copy of the game saves, and would wait for a disk
    const test::TempFolder folder;
    setenv("TMPDIR", folder.path().c_str(), 1);  // for the copies' folders
    std::vector<ways::Road> roads = ways::roads();
    std::erase_if(roads, [&](const ways::Road& road) { return !options->asksFor(0, road.name); });
    exploreAll(roads, *options, folder);
    std::cout << account.steps << " steps, " << account.finds << " finds\n";
    return account.finds > 0;
}
