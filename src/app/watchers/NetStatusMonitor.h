#pragma once
#include "runtime/core/EventDispatcher.h"

namespace game {

// Finds out whether the game's server can be reached: once at the start, whenever the network changes, and
// when asked. Without a server's address the device's network status decides.
class NetStatusMonitor : public rt::EventDispatcher {
public:
    static constexpr rt::Message<bool> NETWORK_STATUS_CHANGED{"networkStatusChanged"};  // after every check

    explicit NetStatusMonitor(std::string url = defaultUrl()) : _url(std::move(url)) {}

    void ping();                                 // does nothing while a probe is running
    bool isOnline() const { return _isOnline; }  // by the last probe

private:
    static std::string defaultUrl();
    void build() override;
    void answer(bool online);

    std::string _url;
    rt::Scope _probe{*this};
    bool _checking = false, _isOnline = false;
};

}  // namespace game
