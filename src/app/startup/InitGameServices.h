#pragma once
#include "services/BaseStartupManager.h"

namespace game {

// Adds to the document "GSDescriptorLive" what only this device knows, and starts the game-services client
// with it. The result comes only through the callback.
class InitGameServices : public ICommand {
public:
    // Game first starts the client `AsDescribed` by the document. On a web page that fails without a server.
    // Game then starts it `Alone`: it uses no server, and saves on the device.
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
