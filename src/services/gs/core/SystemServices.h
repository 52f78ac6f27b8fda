#pragma once
#include "data/Random.h"
#include "runtime/clock/TimeSource.h"
#include "services/gs/core/Environment.h"
#include "services/gs/core/Injector.h"

namespace game::gs {

namespace SystemEvent {
constexpr rt::Message<> ACTIVATE{"activate"};
constexpr rt::Message<> DEACTIVATE{"deactivate"};
constexpr rt::Message<> SUSPEND{"suspend"};
constexpr rt::Message<> EXITING{"exiting"};
constexpr rt::Message<> ENTER_FRAME{"enterFrame"};
}  // namespace SystemEvent

// The client's access to the device. After the start, it sends the SystemEvents, and the events that the game
// reports through `notifyEvent`.
class MarrowfenSystemServices : public rt::EventDispatcher, public Lifecycle {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.system.SystemServices";

    explicit MarrowfenSystemServices(Environment&);

    const std::string appVersion, osVersion, deviceModel, deviceIdentifier, macAddress, locale, timezone,
        country, store;

    const std::string& gameLocale() const { return _gameLocale.empty() ? locale : _gameLocale; }
    void setGameLocale(std::string);  // saved on the device
    void notifyEvent(std::string_view eventId);

    rt::Milliseconds epochMilliseconds() const;
    rt::Milliseconds runtimeInMilliseconds() const;
    rt::Milliseconds timeZoneOffsetMs() const;

    // For a callback that does not belong to an object; a service has its own `afterMs`.
    rt::Handle setTimeout(rt::Action action, rt::Milliseconds delay) {
        return afterMs(delay, std::move(action));
    }
    void clearTimeout(const rt::Handle& timer) { timer.cancel(); }

    double random() { return _random.uniform(); }
    int randomInt(int start = 0, int end = INT32_MAX);  // below `end`
    std::string randomString(int length);

    void onStartup() override;

protected:
    void build() override;

private:
    std::string _gameLocale;
    // The client has random numbers of its own, for example for the delay before a retry. The seeds of boards
    // come from the game's (`rt::runtime().random()`), so otherwise a bad connection would change the boards.
    rt::Random _random;
    bool _initialized = false;
};
using SystemServices = MarrowfenSystemServices;

}  // namespace game::gs
