// What analytics cost a frame, in CPU time: first when a round reports its start and its end, then when these
// reports cannot be sent and join a cache that is nearly full. It fails above one millisecond.
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "support/FrameTimes.h"
#include "support/Player.h"
#include "support/TestServer.h"

#include <algorithm>
#include <cstdio>

using namespace game;

static double millisecondsOf(const std::function<void()>& work) {
    const double before = test::cpuMilliseconds();
    work();
    return test::cpuMilliseconds() - before;
}

int main() {
    test::Player player;
    rt::Value roundEnd;
    test::Recorder ear;
    player.toLevel(6);
    ear.probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const rt::Value& event) {
        if (event["event"] == "ROUND_END") roundEnd = event;
    });
    player.winAndGoHome();
    player.server().down();

    std::vector<double> hooks, failures, idle;
    for (int round = 0; round < 70; ++round) {
        hooks.push_back(millisecondsOf([&] {
            Singleton::trackingManager().roundStart("hash");
            Singleton::trackingManager().roundEnd("hash", nullptr, true, roundEnd);
        }));
        failures.push_back(millisecondsOf([&] { player.wait(3 / 60.0); }));
        idle.push_back(millisecondsOf([&] { player.wait(3 / 60.0); }));
        player.wait(2);
    }
    const auto lately = [](std::vector<double> times) {  // the median of the last eleven
        std::sort(times.end() - 11, times.end());
        return times.end()[-6];
    };
    const double inHooks = lately(hooks), inCache = lately(failures) - lately(idle);
    std::printf("a round's start and end  %.2f ms\na failed batch           %.2f ms\n", inHooks, inCache);
    return std::max(inHooks, inCache) > 1;
}
