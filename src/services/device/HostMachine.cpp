#include "services/device/HostMachine.h"

#include "data/Log.h"
#include "data/Secret.h"
#include "data/StringUtil.h"
#include "data/formats/Md5.h"
#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "runtime/net/NetworkLink.h"
#include "services/ServicesManager.h"

#include <functional>

namespace game {
namespace {

constexpr const char *ID_FILE = "device.id", *KEY_FILE = "device.key";
constexpr rt::Milliseconds LINK_CHECK_INTERVAL = 2000;

// Early versions let every user of the machine read these files, which give access to the player's account
// on the server.
void closeEarlyFiles() {
    const rt::Folder& storage = rt::runtime().storage();
    for (const std::string& name : HostMachine::savedIn(storage)) storage.closeToOthers(name);
}

// Generated ids and keys consist of 32 hexadecimal digits. Any other text is damaged, and might break the
// header of a request.
bool mayHaveBeenDrawn(std::string_view text) {
    return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

// The id is generated once and saved. If it were made from a part of the machine, such as its network card,
// the player would lose it with that part.
std::string kept(const char* file, const std::function<std::string()>& draw) {
    const rt::Folder& storage = rt::runtime().storage();
    if (std::string before(rt::StringUtil::trim(storage.read(file).value_or(""))); mayHaveBeenDrawn(before))
        return before;

    const std::string drawn = draw();
    const std::error_code error = storage.write(file, drawn);
    if (!error) return drawn;
    rt::getLogger("Device").warn("%s could not be kept: %s", file, error.message().c_str());
    return file == KEY_FILE ? "" : drawn;  // an unsaved key would lock the player out at the next start
}

}  // namespace

HostMachine& HostMachine::instance() {
    return Singleton::service<HostMachine>();
}

std::vector<std::string> HostMachine::savedIn(const rt::Folder& folder) {
    constexpr std::string_view BEGINNINGS[] = {"device.", "store",   "gs-persist", "objects",
                                               "phone",   "former",  "damaged",    "assets",
                                               "dlc",     "server.", ".lock"};
    std::vector<std::string> names = folder.list();
    std::erase_if(names, [&](const std::string& name) {
        return std::ranges::none_of(BEGINNINGS, [&](auto ours) { return name.starts_with(ours); });
    });
    return names;
}

void HostMachine::build() {
    EventDispatcher::build();
    closeEarlyFiles();
    const bool isRepeatable = rt::runtime().options().seed.has_value();
    _deviceId = kept(ID_FILE, [=] {
        return isRepeatable ? rt::md5(std::to_string(rt::runtime().random().next())) : rt::drawSecret();
    });
    _deviceKey =
        kept(KEY_FILE, [=, this] { return isRepeatable ? rt::md5("key" + _deviceId) : rt::drawSecret(); });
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
