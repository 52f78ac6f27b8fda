// How long the game takes to start, for a new player and with a save of one month, what it costs while idle,
// and how much memory a session through the whole first world needs. It runs the real game, in a window if
// there is a display. `--json` prints the figures for a script. `--server ADDRESS` uses that server in place
// of the game's own; it need not respond. `--brief` plays no level. `--start FOLDER` only starts the
// game with the save in that folder, and prints when the splash and the title came.
#include "app/Match.h"
#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/collections/CollectibleManager.h"
#include "features/diorama/progression/DioramaPersistence.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/events/UserEventProgressVO.h"
#include "features/promotions/CRMManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "runtime/touch/Input.h"
#include "services/Singleton.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/NotificationType.h"
#include "services/config/BootstrapConfig.h"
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
// Enough for two requests: the first sends a change, and the second confirms the server's response.
constexpr int FRAMES_OF_AN_EXCHANGE = 80;
constexpr double PATIENCE_SECONDS = 30;
constexpr int A_LONG_LEVEL_SECONDS = 600;
constexpr int SECONDS_FOR_A_GREETING = 10;
constexpr int PAST_EVENTS = 40;
constexpr int STARTS = 5;

double secondsOn(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

// Includes the time in which the shared libraries are loaded.
double secondsSinceLaunch() {
    constexpr int START_TIME_FIELD = 22;
    std::ifstream stat("/proc/self/stat");
    std::string field;
    for (int i = 0; i < START_TIME_FIELD; ++i) stat >> field;
    return secondsOn(CLOCK_BOOTTIME) - std::stod(field) / double(sysconf(_SC_CLK_TCK));
}

double megabytes(std::string_view statusField, const std::string& process = "self") {
    std::ifstream status("/proc/" + process + "/status");
    for (std::string word; status >> word;)
        if (double kilobytes = 0; word == statusField && status >> kilobytes) return kilobytes / 1024;
    return 0;
}

// Finds the game's own server, which is this process's only child. Returns 0 if there is none.
pid_t serverProcess() {
    for (const auto& entry : std::filesystem::directory_iterator("/proc")) {
        std::ifstream stat(entry.path() / "stat");
        std::string name, state;
        if (pid_t id = 0, parent = 0; stat >> id >> name >> state >> parent && parent == getpid()) return id;
    }
    return 0;
}

double cpuSecondsWithServer() {
    static const pid_t server = serverProcess();
    clockid_t clock{};
    const double servers = server && clock_getcpuclockid(server, &clock) == 0 ? secondsOn(clock) : 0;
    return servers + secondsOn(CLOCK_PROCESS_CPUTIME_ID);
}

enum class Drawing { Whole, WithoutDriver };

double longestFrame = 0;  // seconds of CPU, without the driver

void playFrame(Drawing drawing = Drawing::Whole) {
    rt::Runtime& runtime = rt::runtime();
    const auto next = std::chrono::steady_clock::now() + std::chrono::duration<double>(FRAME);
    const double before = secondsOn(CLOCK_THREAD_CPUTIME_ID);
    runtime.step();
    longestFrame = std::max(longestFrame, secondsOn(CLOCK_THREAD_CPUTIME_ID) - before);
    if (!runtime.inBackground()) drawing == Drawing::Whole ? runtime.draw() : runtime.paint();
    std::this_thread::sleep_until(next);
}

double percentOfACore(Drawing drawing) {
    const double cpuBefore = cpuSecondsWithServer(), timeBefore = secondsOn(CLOCK_MONOTONIC);
    for (int frame = 0; frame < FRAMES_MEASURED; ++frame) playFrame(drawing);
    return 100 * (cpuSecondsWithServer() - cpuBefore) / (secondsOn(CLOCK_MONOTONIC) - timeBefore);
}

struct SyncingFrames {
    double usual, worst;  // the slowest frame after each change, in ms: the median and the maximum
};

// What a month leaves in the save: 200 levels, a full album, all collections, a finished home, past events.
void growAMonthOlder() {
    const rt::Value level =
        rt::parseJson(R"({"score": 10830, "firstWinAttempt": 1, "statsFirstWinAttempt": 1})");
    for (int id = 1001; id <= 1200; ++id) Singleton::gs().edit({"levels", std::to_string(id)}, level);
    for (game::StickerDef* sticker : Singleton::stickerManager().getStickersDefs()) sticker->awardSticker();
    Singleton::collectibleManager().addAllCollectibles();
    Singleton::dioramaManager().unlockStickers(Singleton::dioramaManager().getAllStickersIds());
    for (int event = 1; event <= PAST_EVENTS; ++event)
        game::UserEventProgressVO::edit(
            "past_" + std::to_string(event),
            [](game::UserEventProgressVO& progress) { progress.setScoreForEvent("score", 1200); });
}

// Measures with the save of a month. The game is in the background, so a frame only saves and syncs. Waiting
// for the disk is not included, as it takes no CPU time.
SyncingFrames dearestSyncingFrames() {
    growAMonthOlder();
    for (int frame = 0; frame < FRAMES_MEASURED; ++frame) playFrame();  // let the game settle first

    std::array<double, 9> dearest{};
    for (int change = 0; double& ofThisChange : dearest) {
        Singleton::gs().edit({"levels", "1200", "score"}, ++change);
        for (int frame = 0; frame < FRAMES_OF_AN_EXCHANGE; ++frame) {
            const double before = secondsOn(CLOCK_THREAD_CPUTIME_ID);
            rt::runtime().step();
            ofThisChange = std::max(ofThisChange, 1000 * (secondsOn(CLOCK_THREAD_CPUTIME_ID) - before));
            std::this_thread::sleep_for(std::chrono::duration<double>(FRAME));
        }
    }
    std::ranges::sort(dearest);
    return {dearest[dearest.size() / 2], dearest.back()};
}

// Returns the middle of the button, or null if a finger there would not hit it.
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
    for (const double end = secondsSinceLaunch() + PATIENCE_SECONDS; secondsSinceLaunch() < end;) {
        playFrame();
        if (const auto middle = reach("_playNotLoginButton")) return *middle;
    }
    throw std::runtime_error("the title never came");
}

// ---- a session, played as fast as the machine can ----

// Draws only every 15th frame, to save time. Drawing none would waste memory: a new screen first shows a
// still picture of the old screen, whose textures stay in memory until that picture is drawn.
void playOneSecond() {
    for (int frame = 1; frame <= 60; ++frame) {
        rt::runtime().step();
        if (frame % 15 == 0) rt::runtime().draw();
    }
}

// Plays until `isThere` returns true, and taps any of the given buttons on the way. A popup without such a
// button is closed after a while.
void pressOn(std::initializer_list<std::string_view> buttons, const std::function<bool()>& isThere) {
    for (int second = 0, idle = 0; second < A_LONG_LEVEL_SECONDS; ++second) {
        playOneSecond();
        if (isThere()) return;
        const auto* button = std::ranges::find_if(buttons, [](auto name) { return reach(name).has_value(); });
        if (button != buttons.end()) {
            tap(*reach(*button));
            idle = 0;
        } else if (++idle % SECONDS_FOR_A_GREETING == 0 && !reach("board")) {
            Singleton::crmManager().forceClose();
            game::bus().send(game::NotificationType::FORCE_CLOSE_POPUPS);
        }
    }
    throw std::runtime_error("the session is stuck before " + std::string(*buttons.begin()));
}

// Plays from the hub and back, whether the level is won or lost.
void playLevel(int id) {
    for (const char* key : {"maxLevel", "currentLevel", "currentMapLevel"}) Singleton::gs().edit({key}, id);
    Singleton::lifeManager().setNumLife(5);
    pressOn({"nextLevelButton", "_button_next", "_buttonNext", "_playButton", "_closeButton"},
            [] { return rt::runtime().stage().find("board") != nullptr; });
    Singleton::gameCommandDispatcher().executeCommandFromString("autoplay");
    pressOn({"_buttonMap", "_giveUpButton", "_spinButton", "_playButton", "_exitButton", "_closeButton"},
            [] { return reach("nextLevelButton").has_value(); });
}

void playWorld() {
    for (int id = 2; id <= game::LEVELS_PER_EPISODE; ++id) playLevel(id);
}

rt::RuntimeOptions optionsFor(const std::string& storageFolder) {
    return {.title = "Hollowmere",
            .offScreen = !rt::Runtime::hasDisplay(),
            .packageFolder = rt::folderNearProgram("package"),
            .storageFolder = storageFolder};
}

std::string newFolder() {
    std::string folder = std::filesystem::temp_directory_path() / "hollowmere-startup-XXXXXX";
    if (!mkdtemp(folder.data())) throw std::runtime_error("no folder can be made for the save");
    return folder;
}

// ---- starts, each in a process of its own ----

struct Start {
    double toSplash = 0, fromSplashToTitle = 0, longestFrame = 0;  // seconds; `longestFrame` is CPU time
};

void startOnly(const std::string& storageFolder, const std::string& server) {
    rt::Runtime runtime(optionsFor(storageFolder));
    const auto match = rt::make<game::Match>(game::LaunchOptions{.server = server});
    playFrame();
    const double splash = secondsSinceLaunch();
    awaitPlayButton();
    std::printf("%.3f %.3f %.4f\n", splash, secondsSinceLaunch() - splash, longestFrame);
}

// The shortest times of several starts, as other programs can only slow a start down.
Start quickestStart(const std::string& storageFolder, const std::string& server) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    const std::string command = "'" + program + "' --start '" + storageFolder + "'" +
                                (server.empty() ? "" : " --server '" + server + "'") + " 2>/dev/null";
    Start best{PATIENCE_SECONDS, PATIENCE_SECONDS, PATIENCE_SECONDS};
    for (int i = 0; i < STARTS; ++i) {
        const std::unique_ptr<FILE, int (*)(FILE*)> output(popen(command.c_str(), "r"), pclose);
        Start start;
        if (!output || std::fscanf(output.get(), "%lf %lf %lf", &start.toSplash, &start.fromSplashToTitle,
                                   &start.longestFrame) != 3)
            throw std::runtime_error("the game does not start: " + command);
        best.toSplash = std::min(best.toSplash, start.toSplash);
        best.fromSplashToTitle = std::min(best.fromSplashToTitle, start.fromSplashToTitle);
        best.longestFrame = std::min(best.longestFrame, start.longestFrame);
    }
    return best;
}

enum class Session { Whole, Brief };

rt::Value measure(const std::string& storageFolder, const std::string& server, Session session) {
    rt::Value figures;
    const auto note = [&](std::string_view name, double figure) {
        figures.set(name, std::round(figure * 100) / 100);
    };
    const Start first = quickestStart(storageFolder, server);
    note("seconds_to_splash", first.toSplash);
    note("seconds_from_splash_to_title", first.fromSplashToTitle);
    note("longest_frame_before_the_title_ms", 1000 * first.longestFrame);

    rt::Runtime runtime(optionsFor(storageFolder));
    const auto match = rt::make<game::Match>(game::LaunchOptions{.server = server});
    awaitPlayButton();
    note("title_cpu_percent_without_driver", percentOfACore(Drawing::WithoutDriver));
    note("title_cpu_percent_with_driver", percentOfACore(Drawing::Whole));

    Singleton::gs().edit({"maxLevel"}, 2);
    // A "migrated" player gets no tutorial at home.
    game::DioramaTutorialPersistence::getInstance().setUserType("migrated");
    game::DioramaTutorialPersistence::getInstance().setDLCTutorialSeen(true);
    // Switches tutorials and events off, because this program could not get past their popups.
    for (const char* guide : {"TutorialConfig", "FTUEConfig", "EventsConfig", "RaceEventLiveConfig"})
        Singleton::bootstrapConfig().store(guide, rt::Value::object());
    const rt::Point play = awaitPlayButton();
    const double pressedAt = secondsSinceLaunch();
    tap(play);
    playFrame();
    note("seconds_from_play_to_hub", secondsSinceLaunch() - pressedAt);
    note("hub_cpu_percent_without_driver", percentOfACore(Drawing::WithoutDriver));

    runtime.enterBackground();
    note("minimised_cpu_percent", percentOfACore(Drawing::Whole));
    const SyncingFrames syncing = dearestSyncingFrames();
    note("dearest_syncing_frame_ms", syncing.usual);
    note("dearest_syncing_frame_ms_at_worst", syncing.worst);
    runtime.enterForeground();

    note("peak_megabytes_before_a_level", megabytes("VmHWM:"));
    if (session == Session::Whole) {
        playWorld();
        const double afterTheWorld = megabytes("VmRSS:");
        playWorld();
        note("megabytes_gained_by_playing_again", megabytes("VmRSS:") - afterTheWorld);
    }
    note("texture_layers", runtime.stats().textureLayers);

    game::bus().send(game::NotificationType::FORCE_CLOSE_POPUPS);
    game::bus().send(game::NotificationType::SHOW_OLD_MAP_SCREEN);
    playOneSecond();
    playOneSecond();
    note("still_screen_cpu_percent", percentOfACore(Drawing::Whole));
    note("peak_megabytes", megabytes("VmHWM:"));
    note("server_peak_megabytes", megabytes("VmHWM:", std::to_string(serverProcess())));
    return figures;
}

}  // namespace

int main(int argc, char** argv) {
    const std::vector<std::string> words(argv + 1, argv + argc);
    const auto valueOf = [&](std::string_view option) {
        const auto word = std::ranges::find(words, option);
        return word != words.end() && word + 1 != words.end() ? word[1] : "";
    };
    const std::string server = valueOf("--server");
    if (const std::string storageFolder = valueOf("--start"); !storageFolder.empty()) {
        startOnly(storageFolder, server);
        return EXIT_SUCCESS;
    }

    const std::string storageFolder = newFolder();
    rt::Value figures = measure(storageFolder, server,
                                std::ranges::count(words, "--brief") ? Session::Brief : Session::Whole);
    const Start afterAMonth = quickestStart(storageFolder, server);
    figures.set("seconds_from_splash_to_title_after_a_month",
                std::round(afterAMonth.fromSplashToTitle * 100) / 100);
    std::filesystem::remove_all(storageFolder);

    if (std::ranges::count(words, "--json")) {
        std::cout << rt::toJson(figures) << "\n";
        return EXIT_SUCCESS;
    }
    for (const auto& [name, figure] : figures.members())
        std::printf("%-44s %8.2f\n", name.c_str(), figure.toDouble());
}
