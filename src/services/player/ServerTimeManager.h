#pragma once
#include "services/ServicesManager.h"
#include "services/player/ITimeProvider.h"

#include <chrono>

namespace game {

// The backend's time, for everything that must not depend only on the device's clock. The game requests it
// when a feature needs it, and again when the game or the network comes back, or the clock is corrected.
class ServerTimeManager : public IService, public ITimeProvider {
public:
    static constexpr rt::Name NAME = "ServerTimeManager";
    static constexpr rt::Milliseconds POLL_DELAY = 3'600'000;
    static constexpr rt::Milliseconds NO_TIME = -1;

    enum class Limit { OnceAnHour, Ignore };

    void injectDependencies(ServicesManager&) override;

    // The time in the last response: no value before the first, NO_TIME after a request that failed.
    std::optional<rt::Milliseconds> timestamp();
    rt::Milliseconds estimatedNow();  // the last response plus the time since then, or else the device's time
    // If several calls wait for a response, only the action of the latest call runs.
    void pollServerTime(Limit = Limit::OnceAnHour, rt::Action whenAnswered = {});

    // False if there was no response yet, if the device's clock was set back, or if the device's and the
    // backend's clocks differ. After a failed request, the two clocks are not compared.
    bool isTimeValid() const;

    rt::Milliseconds lastSavedTime() const;
    rt::Milliseconds getTime() const override;  // the device's time
    auto getDate() const {
        return std::chrono::sys_time<std::chrono::milliseconds>(std::chrono::milliseconds(getTime()));
    }

private:
    void onAnswer(const rt::Value&);

    std::optional<rt::Milliseconds> _lastCheck, _serverTime;
    rt::Action _pending;
};

}  // namespace game
