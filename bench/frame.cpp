// What a frame of the level screen costs, outside the graphics driver.
//
//     bench/frame [--level 14|busiest|boss|fire|runner|path] [--json]
//
// It starts the real game off screen, uses each booster of the bar, and lets the game's AI play until the
// level ends. A frame includes all that the game does for it, down to the triangles. Times are this thread's
// CPU time, so a busy machine changes them little. It fails if a figure misses its limit.
#include "board/ai/AIPlayer.h"
#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "features/level/boosters/BoostSlot.h"
#include "features/level/boosters/BoostsElement.h"
#include "features/level/screen/GameMainScreen.h"
#include "runtime/touch/Input.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Allocations.h"
#include "support/FrameTimes.h"
#include "support/Game.h"
#include "support/ModeLevels.h"
#include "support/PieceLevels.h"
#include "ui/boardview/GameView.h"
#include "ui/effects/particles/ParticleField.h"

#include <cstdio>

using namespace game;

namespace {

constexpr int BUSY_PARTICLES = 300;
constexpr int SECOND = 60;  // in frames

struct Frame {
    double milliseconds;
    long allocations;
    int drawCalls, quads, particles;
    bool inCascade;
};

struct Figure {
    const char* name;
    double value;
    std::optional<double> limit = {};
};

double averageMilliseconds(const std::vector<Frame>& frames, bool (*counts)(const Frame&)) {
    double sum = 0, number = 0;
    for (const Frame& frame : frames) {
        if (!counts(frame)) continue;
        sum += frame.milliseconds;
        ++number;
    }
    return sum / number;  // NaN if the level had no such frame
}

// Absent if the name is unknown.
rt::Value madeUpLevel(std::string_view name) {
    return rt::Value::object({{"busiest", test::busiestLevel().set("numericId", 6)},
                              {"boss", test::bossLevel()},
                              {"fire", test::fireLevel()},
                              {"runner", test::runnerLevel()},
                              {"path", test::pathLevel()}})[name];
}

class Bench {
public:
    explicit Bench(std::string_view level) {
        if (const rt::Value record = madeUpLevel(level); record.isObject()) {
            _game.toHub(6);
            test::bus().send(NotificationType::START_GAME, {readLevel(record)});
            _game.waitUntil([] { return GameMainScreen::instance() != nullptr; });
        } else {
            _game.toLevel(rt::Value(level).toInt());
        }
        _game.waitUntil([this] { return board().interactable(); });
        _game.picture();  // the first picture uploads the textures
    }

    // Takes the worst frame of a quiet second: the customers have arrived, the level's start is saved, and no
    // hint is due.
    double allocationsOfAStillFrame() {
        play(3 * SECOND / 2);
        Singleton::gs().saveSoon();
        play(SECOND / 2);
        return double(std::ranges::max(play(SECOND), {}, &Frame::allocations).allocations);
    }

    int framesUntilATouchShows() {
        const Cell cell = board().boardMoveMaker().getValidMoves().front().from;
        GameView& view = *GameMainScreen::instance()->boardView();
        const rt::DisplayObject& piece = view.spriteAt(cell)->spriteContainer();
        const rt::Matrix before = piece.globalMatrix();
        _game.runtime().input().press(view.localToGlobal(view.centreOf(cell)));
        int frames = 0;
        for (; frames < SECOND && piece.globalMatrix() == before; ++frames) frame();
        _game.runtime().input().cancelTouches();
        return frames;
    }

    // Aims each booster at a piece that has a possible move. Also measures the bar's slowest response.
    std::vector<Frame> useBoosters() {
        std::vector<Frame> frames;
        for (BoostSlot* slot : _game.the<BoostsElement>("boosterBar").slots()) {
            if (!board().interactable()) break;
            Singleton::user().adjustBooster(User::BOOSTER, slot->boost(), 1);
            _game.runtime().input().press(slot->button()->localToGlobal());
            _game.runtime().input().release(slot->button()->localToGlobal());
            int waited = 0;
            for (; waited < SECOND && !slot->selected(); ++waited) frames.push_back(frame());
            framesUntilTheBarAnswers = std::max(framesUntilTheBarAnswers, waited);

            const GameView& view = *GameMainScreen::instance()->boardView();
            _game.tap(
                view.localToGlobal(view.centreOf(board().boardMoveMaker().getValidMoves().front().from)));
            for (int left = 30 * SECOND; left > 0 && !board().interactable(); --left)
                frames.push_back(frame());
        }
        return frames;
    }
    int framesUntilTheBarAnswers = 0;

    std::vector<Frame> playToTheEnd() {
        AIPlayer player(Singleton::gameController(), AIStyle::Weighing);
        std::vector<Frame> frames;
        for (int left = 600 * SECOND; left > 0 && (board().matchManager().playing() || isWinning()); --left) {
            player.makeMove();
            frames.push_back(frame());
        }
        return frames;
    }

private:
    static Board& board() { return Singleton::gameController().board(); }
    static bool isWinning() { return board().matchManager().complete() && !board().matchManager().ended(); }

    std::vector<Frame> play(int count) {
        std::vector<Frame> frames;
        while (count-- > 0) frames.push_back(frame());
        return frames;
    }

    Frame frame() {
        rt::Runtime& runtime = _game.runtime();
        const test::Allocations allocations;
        const double start = test::cpuMilliseconds();
        runtime.step();
        runtime.paint();
        return {test::cpuMilliseconds() - start,
                allocations.count(),
                runtime.stats().drawCalls,
                runtime.stats().quads,
                int(GameView::particleField().particles().size()),
                board().isShowingPass()};
    }

    test::Game _game;
};

std::vector<Figure> measure(std::string_view level) {
    Bench bench(level);
    const double stillAllocations = bench.allocationsOfAStillFrame();
    const int touchFrames = bench.framesUntilATouchShows();
    const std::vector<Frame> ofBoosters = bench.useBoosters();
    std::vector<Frame> frames = bench.playToTheEnd();
    frames.insert(frames.end(), ofBoosters.begin(), ofBoosters.end());
    const auto most = [&](auto field) { return double(std::ranges::max(frames, {}, field).*field); };
    return {
        {"frames", double(frames.size())},
        {"cascade_frame_ms", averageMilliseconds(frames, [](const Frame& f) { return f.inCascade; }), 0.5},
        {"frame_ms_with_300_particles",
         averageMilliseconds(frames, [](const Frame& f) { return f.particles >= BUSY_PARTICLES; }), 0.5},
        {"booster_frame_ms", averageMilliseconds(ofBoosters, [](const Frame&) { return true; }), 0.5},
        {"longest_frame_ms", most(&Frame::milliseconds), 16},
        {"most_draw_calls", most(&Frame::drawCalls), 15},
        {"most_quads", most(&Frame::quads)},
        {"most_particles", most(&Frame::particles)},
        {"allocations_in_a_still_frame", stillAllocations, 0},
        {"frames_until_a_touch_shows", double(touchFrames), 1},
        {"frames_until_the_bar_answers", double(bench.framesUntilTheBarAnswers), 1}};
}

}  // namespace

int main(int argc, char** argv) {
    const std::vector<std::string_view> arguments(argv + 1, argv + argc);
    const auto option = std::ranges::find(arguments, "--level");
    const std::string_view level = arguments.end() - option > 1 ? option[1] : "14";
    const bool asJson = std::ranges::count(arguments, "--json") > 0;

    rt::Value json = rt::Value::object();
    bool allMet = true;
    for (const auto& [name, value, limit] : measure(level)) {
        if (std::isnan(value)) continue;
        const bool met = !limit || value <= *limit;
        allMet &= met;
        json.set(name, value);
        if (asJson) continue;
        std::printf("%-30s %8.4g", name, value);
        if (limit) std::printf("   at most %g%s", *limit, met ? "" : ": MISSED");
        std::puts("");
    }
    if (asJson) std::puts(rt::toJson(json).c_str());
    return allMet ? 0 : 1;
}
