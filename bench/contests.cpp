// What contests and maps cost: a frame of a board of a hundred players and of the longest trail while they
// scroll, outside the graphics driver, and a compiled score over the whole of a long player's state. It fails
// if a figure misses its limit.
#include "features/events/contests/views/LeaderboardList.h"
#include "features/events/maps/SampleMaps.h"
#include "runtime/controls/ScrollContainer.h"
#include "services/gs/expr/ExpressionEvaluator.h"
#include "support/Player.h"
#include "ui/UIBuilderUIElement.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

#include <cstdio>
#include <ctime>

using namespace game;

static double cpuMicroseconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e6 + double(now.tv_nsec) / 1e3;
}

static bool missed = false;

static void report(const char* name, double value, double limit) {
    std::printf("%-34s %8.2f  (under %g)\n", name, value, limit);
    missed |= value >= limit;
}

static void scroll(test::Player& game, rt::ScrollContainer& list, const char* what) {
    constexpr int FRAMES = 300;
    game.picture();
    list.scrollTo({});
    list.scrollTo({0, list.maxScrollPosition().y}, FRAMES / 60.0);
    double all = 0, longest = 0;
    for (int frame = 0; frame < FRAMES; ++frame) {
        const double start = cpuMicroseconds();
        game.runtime().step();
        game.runtime().paint();
        const double took = cpuMicroseconds() - start;
        all += took;
        longest = std::max(longest, took);
    }
    missed |= list.scrollPosition().y < list.maxScrollPosition().y - 1;
    std::printf("%s\n", what);
    report("  ms a frame", all / FRAMES / 1000, 0.5);
    report("  longest frame, ms", longest / 1000, 16);
}

int main() {
    constexpr int PLAYERS = 100, SCORES = 100'000;

    test::Player game;
    game.toHub(30);
    test::finishTheMap();
    test::runContest("pie", "pvp", R"({"defaultConfigId": "pie"})", PLAYERS);
    NamedPopups::display("PvpLeaderboardPopup", {.eventId = "pie"});
    game.wait(2);
    scroll(game, game.the<LeaderboardList>("rows"), "A scrolling board");
    FLPopUpManager::closeAllPopUps();
    game.wait(1);

    test::changeProgress(test::runMap("BnB").id, R"({"currentProgress": 4, "previousProgress": 4})");
    NamedPopups::display("MiniMapDisplayPopup", {.eventId = "it"});
    game.wait(8);  // the checks are drawn
    scroll(game, game.the<rt::ScrollContainer>("scrollContainer"), "A scrolling trail");

    gs::ExpressionEvaluator score(R"(events["pie"].collectionScore)");
    const rt::Value state = Singleton::gs().state();
    double sum = 0;
    const double start = cpuMicroseconds();
    for (int i = 0; i < SCORES; ++i) sum += score.evaluate(state).toDouble(1);
    report("A compiled score, microseconds", (cpuMicroseconds() - start) / SCORES, 5);
    return missed || sum != 0;
}
