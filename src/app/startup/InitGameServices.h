#pragma once
#include "services/BaseStartupManager.h"

namespace game {

// Completes the document "GSDescriptorLive" with what only this device knows, and starts the game-services
// client with it. It reports through its callback alone.
class InitGameServices : public ICommand {
public:
    explicit InitGameServices(rt::Function<void(bool started)> callback) : _callback(std::move(callback)) {}

    rt::Name className() const override { return "InitGameServices"; }
    void execute() override;  // throws a LoadError for a descriptor that is missing or of no use

private:
    rt::Function<void(bool)> _callback;
};

}  // namespace game
