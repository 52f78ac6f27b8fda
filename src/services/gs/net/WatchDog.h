#pragma once
#include "services/gs/core/Environment.h"
#include "services/gs/net/Connection.h"

namespace game::gs {

// Sends the server one empty request if `kick` is not called in time. The descriptor's "watchdog" enables it.
class DefaultWatchDog : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.watchdog.WatchDog";

    DefaultWatchDog(Environment& environment, Connection& connection)
        : _settings(environment.startupInfo()["watchdog"]), _connection(connection) {}

    void kick();

protected:
    void build() override { arm(); }

private:
    void arm();

    const rt::Value _settings;
    Connection& _connection;
    rt::Handle _timer;
};
using WatchDog = DefaultWatchDog;

}  // namespace game::gs
