#include "services/gs/net/Worker.h"

#include "services/gs/core/APIError.h"
#include "services/gs/core/Injector.h"

namespace game::gs {

static const Injectable<TimerWorker> CLASS{"com.vantor.gs.worker.TimerWorker"};

void TimerWorker::notify() {
    if (idle() && delegate->hasWork(*this)) schedule(0);
}

void TimerWorker::resume(std::int64_t delayMs) {
    if (!waiting()) throw APIError("resume(): s=%s !waiting", int(_state));
    delegate->hasWork(*this) ? schedule(delayMs) : quit();
}

void TimerWorker::restart() {
    waiting() ? resume() : notify();
}

void TimerWorker::stop() {
    _pump.cancel();
    _state = STATE_STOPPED;
}

void TimerWorker::schedule(std::int64_t delayMs) {
    _state = STATE_RUNNING;
    _pump = afterMs(delayMs, [this] {
        if (!delegate->hasWork(*this)) return quit();
        _state = STATE_WAITING;
        delegate->doWork(*this);
    });
}

void TimerWorker::quit() {
    _state = STATE_IDLE;
    delegate->idle(*this);
}

}  // namespace game::gs
