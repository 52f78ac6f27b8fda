#pragma once
#include "runtime/core/EventDispatcher.h"
#include "runtime/files/Folder.h"

namespace game {

// The device's data that are available on every platform, with or without a phone's extensions.
class HostMachine : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "HostMachine";
    static constexpr rt::Message<> NETWORK_CHANGE{"networkChange"};

    static HostMachine& instance();

    // Returns the names of the game's own files in that folder, which may also contain files of the player.
    static std::vector<std::string> savedIn(const rt::Folder&);

    const std::string& deviceId() const { return _deviceId; }  // not secret: reports and tools may use it
    // Secret key by which our server recognises the player. Empty if it cannot be saved.
    const std::string& deviceKey() const { return _deviceKey; }

    bool hasNetworkLink() const { return _linked; }
    void setNetworkLink(bool);
    void followMachineNetwork();  // from now on, the link follows this computer's network

private:
    void build() override;

    std::string _deviceId, _deviceKey;
    bool _linked = true;
    bool _machineLinked = true;
};

}  // namespace game
