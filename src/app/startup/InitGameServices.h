#pragma once
#include "services/BaseStartupManager.h"

namespace game {

// Completes the document "GSDescriptorLive" with what only this device knows, and starts the game-services
// client with it. It reports through its callback alone.
class InitGameServices : public ICommand {
public:
    // The client of a web page keeps everything on its server, and cannot start without it. Alone, the device
    // keeps it.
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
