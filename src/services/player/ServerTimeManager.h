#pragma once
#include "services/ServicesManager.h"
#include "services/player/ITimeProvider.h"

#include <chrono>

namespace game {

// The backend's clock, for what must not depend on the device's alone. It is asked for when a feature wants
// it, and again whenever the game or the network comes back, or the clock is put right.
class ServerTimeManager : public IService, public ITimeProvider {
public:
    static constexpr rt::Name NAME = "ServerTimeManager";
    static constexpr rt::Milliseconds POLL_DELAY = 3'600'000;
    static constexpr rt::Milliseconds NO_TIME = -1;

    enum class Limit { OnceAnHour, Ignore };

    void injectDependencies(ServicesManager&) override;

    // As of the last answer: none before the first, NO_TIME after one that failed.
    std::optional<rt::Milliseconds> timestamp();
    rt::Milliseconds estimatedNow();  // the last answer and the time since then; without one, the device's
    void pollServerTime(Limit = Limit::OnceAnHour,
                        rt::Action whenAnswered = {});  // only the latest action runs

    // The device's clock agrees with the last answer, or the backend cannot be asked; and it was not set
    // back.
    bool isTimeValid() const;

    rt::Milliseconds lastSavedTime() const;
    rt::Milliseconds getTime() const override;  // the device's
    auto getDate() const {
        return std::chrono::sys_time<std::chrono::milliseconds>(std::chrono::milliseconds(getTime()));
    }

private:
    void onAnswer(const rt::Value&);

    std::optional<rt::Milliseconds> _lastCheck, _serverTime;
    rt::Action _pending;
};

}  // namespace game
