#include "services/player/TimerManager.h"

#include "runtime/clock/TimeSource.h"
#include "services/bus/NotificationType.h"
#include "services/player/LocalPersist.h"

namespace game {

TimerManager& Singleton::timerManager() {
    return service<TimerManager>();
}

void TimerManager::injectDependencies(ServicesManager&) {
    on(bus(), NotificationType::ACTIVATE, [this] { start(); });
    on(bus(), NotificationType::DEACTIVATE, [this] { stop(); });
    on(bus(), NotificationType::EXITING, [this] { stop(); });

    const double saved = Singleton::localPersist().localData().lastSavedTime;
    _time = saved > 0 ? rt::Value(saved).toInt64() : rt::now();
    start();
}

void TimerManager::start() {
    if (!_timer.active()) _timer = everyMs(1000, [this] { _time = rt::now(); });
}

void TimerManager::stop() {
    _timer.cancel();
    LocalPersist& local = Singleton::localPersist();
    local.edit([this](LocalData& data) { data.lastSavedTime = double(_time); });
    local.saveIfChanged();
}

}  // namespace game
