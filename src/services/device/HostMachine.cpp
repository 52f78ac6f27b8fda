#include "services/device/HostMachine.h"

#include "data/Log.h"
#include "data/formats/Md5.h"
#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "runtime/net/NetworkLink.h"
#include "services/ServicesManager.h"

namespace game {
namespace {

constexpr std::string_view DEVICE_ID_FILE = "device.id";
constexpr rt::Milliseconds LINK_CHECK_INTERVAL = 2000;

// Drawn once and kept: a network card's address would change with the card, and with it the player.
std::string deviceIdentifier() {
    const rt::Folder& storage = rt::runtime().storage();
    if (const auto kept = storage.read(DEVICE_ID_FILE); kept && !kept->empty()) return *kept;

    const std::string id = rt::md5(std::to_string(rt::runtime().random().next()));
    if (const std::error_code error = storage.write(DEVICE_ID_FILE, id))
        rt::getLogger("Device").warn("The device id could not be kept: %s", error.message().c_str());
    return id;
}

}  // namespace

HostMachine& HostMachine::instance() {
    return Singleton::service<HostMachine>();
}

void HostMachine::build() {
    EventDispatcher::build();
    _deviceId = deviceIdentifier();
}

void HostMachine::setNetworkLink(bool linked) {
    if (std::exchange(_linked, linked) != linked) send(NETWORK_CHANGE);
}

void HostMachine::followMachineNetwork() {
    const auto check = [this] {
        const bool linked = rt::hasNetworkLink();
        if (std::exchange(_machineLinked, linked) != linked) setNetworkLink(linked);
    };
    check();
    everyMs(LINK_CHECK_INTERVAL, check);
}

}  // namespace game
