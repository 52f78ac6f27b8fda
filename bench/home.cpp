// What home costs: CPU time while it is left alone, CPU time for a frame of each complete scene (without the
// graphics driver), the most memory over all six scenes, and the time from the end of a level until the
// townsfolk at home appear. It fails if a figure misses its limit.
#include "features/diorama/AtHome.h"
#include "runtime/Runtime.h"
#include "services/bus/NotificationType.h"
#include "support/FrameTimes.h"
#include "support/Player.h"
#include "ui/popups/FLPopUpManager.h"

#include <sys/resource.h>

#include <cstdio>

namespace {

constexpr int SCENES = 6, FRAMES = 45;  // few enough frames that the scene stays as it was on arrival

// Runs on a day on which the server's calendar has events, so that they are included.
double percentOfACoreLeftAlone() {
    constexpr int SECONDS = 20, FRAMES_A_SECOND = 60;
    test::Player game({.ground = {.now = 1'798'459'200'000, .live = true}});  // 28 December 2026
    game.toHub(100);
    for (int quiet = 0; quiet < 5; ++quiet, game.wait(1)) {
        if (game::FLPopUpManager::getCurrentPopUp()) quiet = 0;
        game::FLPopUpManager::closeAllPopUps();
    }
    const double start = test::cpuMilliseconds();
    for (int frame = 0; frame < SECONDS * FRAMES_A_SECOND; ++frame) {
        game.runtime().step(1.0 / FRAMES_A_SECOND);
        game.runtime().paint();
    }
    return (test::cpuMilliseconds() - start) / (SECONDS * 1000) * 100;
}

}  // namespace

int main() {
    bool missed = false;
    const auto report = [&missed](const std::string& name, double value, double limit) {
        std::printf("%-36s %8.2f  (under %g)\n", name.c_str(), value, limit);
        missed |= value >= limit;
    };

    report("left alone: % of a core", percentOfACoreLeftAlone(), 2);
    test::Player game;
    game.toHub(5);
    for (int scene = 1; scene <= SCENES; ++scene) {
        test::diorama::progressTo(scene, 10);
        test::diorama::comeHomeAgain(game);
        game.waitToSee("DioramaNewBackground");
        game.picture();
        const double start = test::cpuMilliseconds();
        for (int frame = 0; frame < FRAMES; ++frame) {
            game.runtime().step();
            game.runtime().paint();
        }
        const std::string name = "scene " + std::to_string(scene);
        report(name + ": ms a frame", (test::cpuMilliseconds() - start) / FRAMES, 0.5);
        report(name + ": draw calls", game.runtime().stats().drawCalls, 15);
        report(name + ": pictures drawn", game.runtime().stats().quads, 1000);
        report(name + ": texture layers", game.runtime().stats().textureLayers, 8);
    }
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    report("most memory, MB", double(usage.ru_maxrss) / 1024, 300);

    test::diorama::progressTo(2, 5);
    game.toLevel(5);
    const rt::Milliseconds left = rt::now();
    const double start = test::cpuMilliseconds();
    test::bus().send(game::NotificationType::EXIT_GAME);
    game.waitUntil([&game] { return game.shows("bibbo"); });
    report("to home: ms on the clock", double(rt::now() - left), 300);
    report("to home: ms of work", test::cpuMilliseconds() - start, 300);
    return missed;
}
