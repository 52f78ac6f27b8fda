#include "app/watchers/NetStatusMonitor.h"

#include "runtime/net/Http.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/device/HostMachine.h"

namespace game {
namespace {

constexpr int FIRST_ERROR_STATUS = 400;

}  // namespace

std::string NetStatusMonitor::defaultUrl() {
    const std::string server = Singleton::gameConfig().descriptor["server"].toString();
    if (server.empty()) return {};
    return server + "crossdomain.xml";
}

void NetStatusMonitor::build() {
    EventDispatcher::build();
    on(HostMachine::instance(), HostMachine::NETWORK_CHANGE, [this] { ping(); });
    ping();
}

void NetStatusMonitor::ping() {
    if (std::exchange(_checking, true)) return;
    if (_url.empty() || !HostMachine::instance().hasNetworkLink()) {
        _probe.afterMs(0, [this] { answer(_url.empty() && HostMachine::instance().hasNetworkLink()); });
        return;
    }
    _probe.request({.url = _url, .headers = {{"Cache-Control", "no-cache, no-store"}}})
        .onProgress(
            [this](const rt::HttpProgress& progress) { answer(progress.status < FIRST_ERROR_STATUS); })
        .then([this](const rt::HttpResponse& response) { answer(response.ok()); });
}

void NetStatusMonitor::answer(bool online) {
    _probe.end();
    _checking = false;
    _isOnline = online;
    send(NETWORK_STATUS_CHANGED, online);
}

}  // namespace game
