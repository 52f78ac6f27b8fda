#pragma once
#include "runtime/core/Object.h"

namespace game::gs {

class TimerWorker;
using Worker = TimerWorker;

class WorkerDelegate {
public:
    virtual bool hasWork(Worker&) = 0;
    virtual void doWork(Worker&) = 0;  // calls `resume` when it has finished, at once or later
    virtual void idle(Worker&) {}

protected:
    ~WorkerDelegate() = default;
};

// Calls its delegate on later turns of the main loop, for as long as the delegate has work.
class TimerWorker : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.worker.Worker";
    enum State { STATE_IDLE, STATE_RUNNING, STATE_WAITING, STATE_STOPPED };

    WorkerDelegate* delegate = nullptr;

    bool idle() const { return _state == STATE_IDLE; }
    bool running() const { return _state == STATE_RUNNING || waiting(); }
    bool waiting() const { return _state == STATE_WAITING; }
    bool stopped() const { return _state == STATE_STOPPED; }

    void notify();
    void resume(std::int64_t delayMs = 0);  // throws an APIError unless the worker is waiting
    void restart();
    void stop();  // for good: `restart` then does nothing

private:
    void schedule(std::int64_t delayMs);
    void quit();

    State _state = STATE_IDLE;
    rt::Handle _pump;
};

}  // namespace game::gs
