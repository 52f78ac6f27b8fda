#include "features/level/round/BoardLink.h"

#include "board/metrics/LevelHash.h"
#include "board/metrics/RoundMetrics.h"
#include "features/level/round/BoardAnnouncer.h"
#include "features/level/round/BoardService.h"
#include "features/level/round/PregameSupplier.h"
#include "features/level/round/RoundLedger.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/BuildConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationType.h"
#include "services/device/CrashUploader.h"

namespace game {
namespace {

constexpr double AI_MOVE_INTERVAL = 1;

}  // namespace

BoardLink::BoardLink() : _game(Singleton::gameController()), _autoplay(Singleton::sessionFlags().aiMode) {}

BoardLink::~BoardLink() = default;

void BoardLink::build() {
    EventDispatcher::build();
    listenTo(_game.bus());
    _announcer = rt::make<BoardAnnouncer>(_game);
    _supplier = rt::make<PregameSupplier>(_game);

    rt::Stage& stage = rt::runtime().stage();
    _lastFrameMs = rt::sinceStart();
    on(stage, rt::ENTER_FRAME, [this] { measureFrame(); });
    on(stage, rt::ACTIVATE, [this] { _lastFrameMs = rt::sinceStart(); });
}

void BoardLink::loadLevel(const LevelDef& level) {
    loadLevel(level, BoardService::instance().optionsFor(level));
}

void BoardLink::loadLevel(const LevelDef& level, const RoundOptions& options) {
    std::shared_ptr<const LevelPlan> plan = BoardService::instance().planOf(level);
    _aiTimer.end();
    _ledger = nullptr;
    _level = level;
    _levelHash = levelHash(level);
    _game.board().freeMove = Singleton::buildConfig().LEVEL_FREE_MOVE;
    _game.loadLevel(std::move(plan), options);

    _ledger = rt::make<RoundLedger>(_game.board(), level);
    _metrics = std::make_unique<RoundMetrics>(_game.board());
    _player.emplace(_game, Singleton::sessionFlags().aiRandomBatch ? AIStyle::Random : AIStyle::Weighing);
}

void BoardLink::start() {
    _game.board().start();
}

void BoardLink::measureFrame() {
    const std::int64_t now = rt::sinceStart();
    const std::int64_t passed = now - std::exchange(_lastFrameMs, now);
    if (_metrics) _metrics->onFrame(double(passed) / 1000);
}

void BoardLink::setAutoplay(bool on) {
    _autoplay = on;
    restartAITimer();
}

void BoardLink::restartAITimer() {
    _aiTimer.end();
    if (_autoplay && _player) _aiTimer.every(AI_MOVE_INTERVAL, [this] { _player->makeMove(); });
}

void BoardLink::onRoundStart() {
    Singleton::trackingManager().roundStart(_levelHash, &_level);
    Singleton::trackingManager().flush();
}

// The rules may know of a win before the player sees it, for example while an extinguisher is still flying to
// the last fire.
void BoardLink::onWinCallout() {
    const double secondsAhead = _game.board().clock().now();
    if (secondsAhead > 0)
        after(secondsAhead, [this] { send(WIN_CALLOUT); });
    else
        send(WIN_CALLOUT);
}

void BoardLink::onEndLevel() {
    _aiTimer.end();
    if (!_metrics || !_game.board().hasLevel()) return;
    const rt::Value report = _metrics->report().set("dts", BoardService::instance().dts);
    Singleton::trackingManager().roundEnd(_levelHash, &_level, _game.matchManager().complete(), report);
}

void BoardLink::onLevelCompleted() {
    if (_ledger && _ledger->isAbortedTest()) {
        after(0, [] { bus().send(NotificationType::EXIT_GAME); });
        return;
    }
    send(END_SLIDER, {"win", _level.numericId});
}

void BoardLink::onFault(const char* text) {
    Singleton::crashUploader().uploadErrorCustomText(text);
}

void BoardLink::onDirectFail() {
    send(END_SLIDER, {"shuffleFail", _level.numericId});
}

}  // namespace game
