// How long the game takes to start, what it costs while nobody plays, and how much memory a session through
// the whole first world needs: the real game, in a window if there is a display. `--json` prints the figures
// for a script.
#include "app/Match.h"
#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "runtime/touch/Input.h"
#include "services/Singleton.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/worlds/LevelDictionary.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <thread>
#include <unistd.h>

namespace {

using game::Singleton;

constexpr double FRAME = rt::Runtime::FRAME_SECONDS;
constexpr int FRAMES_MEASURED = 120;
constexpr double PATIENCE_SECONDS = 30;
constexpr int A_LONG_LEVEL_SECONDS = 600;

double secondsOn(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

// The loading of the shared libraries counts too.
double secondsSinceLaunch() {
    constexpr int START_TIME_FIELD = 22;
    std::ifstream stat("/proc/self/stat");
    std::string field;
    for (int i = 0; i < START_TIME_FIELD; ++i) stat >> field;
    return secondsOn(CLOCK_BOOTTIME) - std::stod(field) / double(sysconf(_SC_CLK_TCK));
}

double megabytes(std::string_view statusField) {
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word;)
        if (double kilobytes = 0; word == statusField && status >> kilobytes) return kilobytes / 1024;
    return 0;
}

enum class Drawing { Whole, WithoutDriver };

void playFrame(Drawing drawing = Drawing::Whole) {
    rt::Runtime& runtime = rt::runtime();
    const auto next = std::chrono::steady_clock::now() + std::chrono::duration<double>(FRAME);
    runtime.step();
    if (!runtime.inBackground()) drawing == Drawing::Whole ? runtime.draw() : runtime.paint();
    std::this_thread::sleep_until(next);
}

double percentOfACore(Drawing drawing) {
    const double cpuBefore = secondsOn(CLOCK_PROCESS_CPUTIME_ID), timeBefore = secondsOn(CLOCK_MONOTONIC);
    for (int frame = 0; frame < FRAMES_MEASURED; ++frame) playFrame(drawing);
    return 100 * (secondsOn(CLOCK_PROCESS_CPUTIME_ID) - cpuBefore) /
           (secondsOn(CLOCK_MONOTONIC) - timeBefore);
}

// The middle of that button, if a finger would hit it.
std::optional<rt::Point> reach(std::string_view name) {
    rt::Stage& stage = rt::runtime().stage();
    const rt::DisplayObject* button = stage.find(name);
    if (!button || rt::runtime().input().locked()) return std::nullopt;
    const rt::Point middle = button->globalBounds().center();
    const rt::DisplayObject* hit = stage.hitTest(middle);
    return hit && hit->isWithin(*button) ? std::optional(middle) : std::nullopt;
}

void tap(rt::Point point) {
    rt::runtime().input().press(point);
    rt::runtime().input().release(point);
}

rt::Point awaitPlayButton() {
    while (secondsSinceLaunch() < PATIENCE_SECONDS) {
        playFrame();
        if (const auto middle = reach("_playNotLoginButton")) return *middle;
    }
    throw std::runtime_error("the title never came");
}

// ---- a session, played as fast as the machine can ----

void playOneSecond() {
    for (int frame = 1; frame <= 60; ++frame) {
        rt::runtime().step();
        if (frame % 4 == 0) rt::runtime().paint();
    }
    rt::runtime().draw();
}

// Plays on until one of the buttons can be reached, and taps it.
void press(std::initializer_list<std::string_view> buttons) {
    for (int second = 0; second < A_LONG_LEVEL_SECONDS; ++second) {
        playOneSecond();
        for (const std::string_view button : buttons)
            if (const auto middle = reach(button)) return tap(*middle);
    }
    throw std::runtime_error("the session is stuck before " + std::string(*buttons.begin()));
}

// From the hub and back, won or lost.
void playLevel(int id) {
    for (const char* key : {"maxLevel", "currentLevel", "currentMapLevel"}) Singleton::gs().edit({key}, id);
    Singleton::lifeManager().setNumLife(5);
    press({"nextLevelButton"});
    press({"_button_next"});
    while (!rt::runtime().stage().find("board")) playOneSecond();
    Singleton::gameCommandDispatcher().executeCommandFromString("autoplay");
    press({"_buttonMap", "_exitButton"});
    playOneSecond();
}

void playWorld() {
    for (int id = 2; id <= game::LEVELS_PER_EPISODE; ++id) playLevel(id);
}

rt::Value measure(const std::string& storageFolder) {
    rt::Value figures;
    const auto note = [&](std::string_view name, double figure) {
        figures.set(name, std::round(figure * 100) / 100);
    };
    rt::Runtime runtime({.title = "Hollowmere",
                         .offScreen = !rt::Runtime::hasDisplay(),
                         .packageFolder = rt::folderNearProgram("package"),
                         .storageFolder = storageFolder});
    const auto match = rt::make<game::Match>();

    playFrame();
    note("seconds_to_splash", secondsSinceLaunch());
    awaitPlayButton();
    note("seconds_to_title", secondsSinceLaunch());
    note("title_cpu_percent_without_driver", percentOfACore(Drawing::WithoutDriver));
    note("title_cpu_percent_with_driver", percentOfACore(Drawing::Whole));

    Singleton::gs().edit({"maxLevel"}, 2);
    const rt::Point play = awaitPlayButton();
    const double pressedAt = secondsSinceLaunch();
    tap(play);
    playFrame();
    note("seconds_from_play_to_hub", secondsSinceLaunch() - pressedAt);
    note("hub_cpu_percent_without_driver", percentOfACore(Drawing::WithoutDriver));

    runtime.enterBackground();
    note("minimised_cpu_percent", percentOfACore(Drawing::Whole));
    runtime.enterForeground();

    note("peak_megabytes_before_a_level", megabytes("VmHWM:"));
    playWorld();
    const double afterTheWorld = megabytes("VmRSS:");
    playWorld();
    note("megabytes_gained_by_playing_again", megabytes("VmRSS:") - afterTheWorld);
    note("texture_layers", runtime.stats().textureLayers);

    Singleton::notificationDispatcher().send(game::NotificationType::FORCE_CLOSE_POPUPS);
    Singleton::notificationDispatcher().send(game::NotificationType::SHOW_OLD_MAP_SCREEN);
    playOneSecond();
    playOneSecond();
    note("still_screen_cpu_percent", percentOfACore(Drawing::Whole));
    note("peak_megabytes", megabytes("VmHWM:"));
    return figures;
}

}  // namespace

int main(int argc, char** argv) {
    std::string storageFolder = std::filesystem::temp_directory_path() / "hollowmere-startup-XXXXXX";
    if (!mkdtemp(storageFolder.data())) return EXIT_FAILURE;
    const rt::Value figures = measure(storageFolder);
    std::filesystem::remove_all(storageFolder);

    if (argc > 1 && argv[1] == std::string_view("--json")) {
        std::cout << rt::toJson(figures) << "\n";
        return EXIT_SUCCESS;
    }
    for (const auto& [name, figure] : figures.members())
        std::printf("%-34s %8.2f\n", name.c_str(), figure.toDouble());
}
