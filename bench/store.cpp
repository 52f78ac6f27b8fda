// What the store costs: the dearest frame while its page or its popup opens, and a frame of scrolling, all
// outside the graphics driver. It fails if a figure misses its limit.
#include "runtime/Runtime.h"
#include "services/bus/StoreNotifications.h"
#include "support/Player.h"

#include <cstdio>
#include <ctime>

namespace {

constexpr int FRAMES = 60;

double cpuMilliseconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

}  // namespace

int main() {
    bool missed = false;
    test::Player game;
    const auto measure = [&](const char* name, const std::function<void()>& deed) {
        const double start = cpuMilliseconds();
        double last = start, dearest = 0;
        deed();
        for (int frame = 0; frame < FRAMES; ++frame) {
            game.runtime().step();
            game.runtime().paint();
            const double now = cpuMilliseconds();
            dearest = std::max(dearest, now - std::exchange(last, now));
        }
        std::printf("%-14s %6.2f ms at most (under 16), %5.2f ms a frame, %d draw calls\n", name, dearest,
                    (last - start) / FRAMES, int(game.runtime().stats().drawCalls));
        missed |= dearest >= 16;
    };

    game.toHub(40);
    game.wait(4);
    game.picture();
    measure("page opens", [&] { game.tap("storeTab"); });
    measure("page scrolls", [&] { game.tap("uraniumHud"); });
    game.toLevel(3);
    game.waitForTheBoard();
    game.picture();
    measure("popup opens", [] { test::bus().send(game::NotificationType::STORE_POPUP_OPEN); });
    return missed;
}
