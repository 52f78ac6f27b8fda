#pragma once
#include "services/BaseStartupManager.h"

namespace game {

// Adds to the document "GSDescriptorLive" what only this device knows, and starts the game-services client
// with it. The result comes only through the callback.
class InitGameServices : public ICommand {
public:
    // The client of a web page saves only on its server, and cannot start without it. `Alone` starts without
    // a server, and saves on the device.
    enum class Client { AsDescribed, Alone };
    explicit InitGameServices(rt::Function<void(bool started)> callback, Client client = Client::AsDescribed)
        : _callback(std::move(callback)), _client(client) {}

    rt::Name className() const override { return "InitGameServices"; }
    void execute() override;  // throws a LoadError if the descriptor is missing or unusable

private:
    rt::Function<void(bool)> _callback;
    Client _client;
};

}  // namespace game
