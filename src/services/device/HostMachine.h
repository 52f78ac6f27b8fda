#pragma once
#include "runtime/core/EventDispatcher.h"
#include "runtime/files/Folder.h"

namespace game {

// What the runtime knows on every platform, with or without a phone's extensions.
class HostMachine : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "HostMachine";
    static constexpr rt::Message<> NETWORK_CHANGE{"networkChange"};

    static HostMachine& instance();

    // The names of what the game keeps there, among what else the player may have in that folder.
    static std::vector<std::string> savedIn(const rt::Folder&);

    const std::string& deviceId() const { return _deviceId; }  // no secret: reports and tools get it
    // By which our server knows the player, and nobody else may. Empty while it cannot be kept.
    const std::string& deviceKey() const { return _deviceKey; }

    bool hasNetworkLink() const { return _linked; }
    void setNetworkLink(bool);
    void followMachineNetwork();  // from now on the link is this computer's

private:
    void build() override;

    std::string _deviceId, _deviceKey;
    bool _linked = true;
    bool _machineLinked = true;
};

}  // namespace game
