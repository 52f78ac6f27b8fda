#pragma once
#include "runtime/clock/TimeSource.h"
#include "services/ServicesManager.h"

namespace game {

// The device's time when the game last checked it, which happens once a second in the foreground. For the
// first second after a start or a return, it is the time when the player left.
class TimerManager : public IService {
public:
    static constexpr rt::Name NAME = "TimerManager";

    void injectDependencies(ServicesManager&) override;
    rt::Milliseconds getTime() const { return _time; }

private:
    void start();
    void stop();

    rt::Milliseconds _time = 0;
    rt::Handle _timer;
};

}  // namespace game
