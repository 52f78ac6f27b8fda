// How long it takes to work out a contest's score from the whole state of a player who has finished the map.
// It fails above five microseconds.
#include "features/events/maps/SampleMaps.h"
#include "services/gs/expr/ExpressionEvaluator.h"
#include "support/FrameTimes.h"
#include "support/Player.h"

#include <cstdio>

using namespace game;

int main() {
    constexpr int SCORES = 100'000;

    test::Player game;
    game.toHub(30);
    test::finishTheMap();
    test::runContest("pie", "pvp", R"({"defaultConfigId": "pie"})", 100);

    gs::ExpressionEvaluator score(R"(events["pie"].collectionScore)");
    const rt::Value state = Singleton::gs().state();
    double sum = 0;
    const double start = test::cpuMilliseconds();
    for (int i = 0; i < SCORES; ++i) sum += score.evaluate(state).toDouble(1);
    const double microseconds = (test::cpuMilliseconds() - start) * 1000 / SCORES;
    std::printf("a compiled score, microseconds  %.2f\n", microseconds);
    return microseconds > 5 || sum != 0;
}
