#include "services/gs/net/WatchDog.h"

#include "services/gs/core/Injector.h"
#include "services/gs/core/Logger.h"

namespace game::gs {

static constexpr Logger LOG = getLogger("com.vantor.gs.watchdog.DefaultWatchDog");
static const Injectable<DefaultWatchDog, Environment, Connection> CLASS{LOG.name()};
static constexpr int DEFAULT_TIMEOUT = 5000;

void DefaultWatchDog::kick() {
    _timer.cancel();
    if (!_settings["once"].toBool(true)) arm();
}

void DefaultWatchDog::arm() {
    if (!_settings["enabled"].toBool()) return;
    const int timeout = _settings["timeout"].toInt();
    _timer = afterMs(timeout > 0 ? timeout : DEFAULT_TIMEOUT, [this] {
        LOG.warn("WatchDog fired, sending GS server signal");
        _connection.post("nop", rt::Value::object(), {});
    });
}

}  // namespace game::gs
