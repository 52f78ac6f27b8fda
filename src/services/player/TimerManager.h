#pragma once
#include "runtime/clock/TimeSource.h"
#include "services/ServicesManager.h"

namespace game {

// The device's time as the game last saw it: it moves once a second, and only in the foreground. For the
// first second after a start or a return it still tells when the player left.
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
