// What contests cost: a frame of a board of a hundred players while it scrolls, outside the graphics driver,
// and a compiled score over the whole of a long player's state. It fails if a figure misses its limit.
#include "features/events/SampleEvents.h"
#include "features/events/contests/views/LeaderboardList.h"
#include "services/gs/expr/ExpressionEvaluator.h"
#include "support/Player.h"
#include "ui/UIBuilderUIElement.h"
#include "ui/popups/NamedPopups.h"

#include <cstdio>
#include <ctime>

using namespace game;

static double cpuMicroseconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e6 + double(now.tv_nsec) / 1e3;
}

int main() {
    constexpr int PLAYERS = 100, FRAMES = 300, SCORES = 100'000;
    bool missed = false;
    const auto report = [&missed](const char* name, double value, double limit) {
        std::printf("%-34s %8.2f  (under %g)\n", name, value, limit);
        missed |= value >= limit;
    };

    test::Player game;
    game.toHub(30);
    test::finishTheMap();
    test::runContest("pie", "pvp", R"({"defaultConfigId": "pie"})", PLAYERS);
    NamedPopups::display("PvpLeaderboardPopup", {.eventId = "pie"});
    game.wait(2);
    game.picture();
    auto& list = game.the<LeaderboardList>("rows");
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
    report("a scrolling board: ms a frame", all / FRAMES / 1000, 0.5);
    report("a scrolling board: longest frame", longest / 1000, 16);

    gs::ExpressionEvaluator score(R"(events["pie"].collectionScore)");
    const rt::Value state = Singleton::gs().state();
    double sum = 0;
    const double start = cpuMicroseconds();
    for (int i = 0; i < SCORES; ++i) sum += score.evaluate(state).toDouble(1);
    report("a compiled score: microseconds", (cpuMicroseconds() - start) / SCORES, 5);
    return missed || sum != 0;
}
