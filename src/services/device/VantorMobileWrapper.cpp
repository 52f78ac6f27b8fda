#include "services/device/VantorMobileWrapper.h"

#include "data/Log.h"
#include "data/formats/Md5.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "runtime/net/NetworkLink.h"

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

void VantorMobileWrapper::build() {
    EventDispatcher::build();
    const std::string id = deviceIdentifier();
    deviceInfo.deviceId = deviceInfo.identifierForVendor = deviceInfo.androidId = deviceInfo.judi = id;
    on(rt::runtime().stage(), rt::LOW_MEMORY, [this] { send(EVENT_LOW_MEMORY_WARNING); });
}

void VantorMobileWrapper::setNetworkLink(bool linked) {
    if (std::exchange(_linked, linked) != linked) send(NETWORK_CHANGE);
}

void VantorMobileWrapper::followMachineNetwork() {
    const auto check = [this] {
        const bool linked = rt::hasNetworkLink();
        if (std::exchange(_machineLinked, linked) != linked) setNetworkLink(linked);
    };
    check();
    everyMs(LINK_CHECK_INTERVAL, check);
}

}  // namespace game
