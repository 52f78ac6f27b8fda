#include "app/startup/InitGameServices.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/HostMachine.h"
#include "services/device/NEXManager.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "services/texts/LocalizationUtil.h"

namespace game {
namespace {

void chooseImplementations(rt::Value& descriptor) {
    if (!Singleton::buildConfig().BACK_END_ENABLE)
        descriptor.set({"di", "com.vantor.gs.backend.Backend"}, "com.vantor.gs.backend.NullBackend");
    descriptor.set({"di", "com.vantor.gs.store.Store"}, "com.vantor.gs.store.FileStore");
    descriptor.set({"di", "com.vantor.gs.services.ServerInformation"},
                   "com.vantor.gs.services.ServerInformationService");
}

void describeGame(rt::Value& descriptor) {
    const GameConfig& config = Singleton::gameConfig();
    const rt::Size stage = rt::runtime().stage().size();
    descriptor.set("analytics", rt::Value::object({{"id", config.platformSettings()["analyticsAppId"]}}));
    descriptor.set("gameVersion", config.VERSION);
    descriptor.set("width", int(stage.width));
    descriptor.set("height", int(stage.height));
    descriptor.set({"http", "deviceKey"}, HostMachine::instance().deviceKey());
    if (config.descriptor["server"].toBool())
        descriptor.set({"http", "url"}, config.descriptor["server"].toString() + "gs/");
}

rt::Value ifKnown(const std::string& text) {
    return text.empty() ? rt::Value() : text;
}

void describeDevice(rt::Value& descriptor) {
    const auto device = Singleton::vantorMobile().deviceInfo();
    descriptor.set("osVersion", device.osVersion.empty() ? "unknown" : device.osVersion);
    descriptor.set("deviceIdentifier", HostMachine::instance().deviceId());
    if (PlatformUtil::isSimulator()) {
        descriptor.set("osVersion", "emulator");
        descriptor.set("country", "emulator");
        descriptor.set({"analytics", "facebookId"}, HostMachine::instance().deviceId());
    }
    descriptor.set("deviceModel", ifKnown(device.deviceModel));
    descriptor.set("ipAddress", ifKnown(device.ipAddress));
    descriptor.set("macAddress", ifKnown(device.macAddress));
    descriptor.set("locale", LocalizationUtil::preferredLanguage());
}

void describeBrowser(rt::Value& descriptor) {
    descriptor.set("osVersion", "browser");
    descriptor.set({"analytics", "facebookId"},
                   Singleton::gameConfig().LAUNCHVARS["fb_user_id"].toString("0"));
    descriptor.set("deviceIdentifier", HostMachine::instance().deviceId());
}

rt::Value firstState() {
    BootstrapConfig::getGameConfig();  // called only because it also updates Singleton::gameConfig()
    return rt::Value().set({"wallet", "coins", "soft"}, Singleton::gameConfig().INITIAL_COINS);
}

}  // namespace

void InitGameServices::execute() {
    rt::Value descriptor = Singleton::bootstrapConfig().getGSDescriptor();
    if (!descriptor.isObject())
        throw rt::LoadError(
            "Missing descriptor, please, point build to Orchestrator, Live or Dev.\n"
            "Put content/config/GSDescriptorLive.json back, with a \"version\" and a \"gameId\", "
            "and run ./play again.");

    chooseImplementations(descriptor);
    describeGame(descriptor);
    Singleton::buildConfig().MOBILE_BUILD ? describeDevice(descriptor) : describeBrowser(descriptor);
    descriptor.set("timezone", nullptr);
    descriptor.set("store", PlatformUtil::getStore("blahh"));
    descriptor.set("state0", firstState());
    if (_client == Client::Alone) {
        descriptor.set("platform", "desktop");
        descriptor.set({"di", "com.vantor.gs.backend.Backend"}, "com.vantor.gs.backend.NullBackend");
    }
    if (rt::runtime().storage().exists(GS::FRESH_START_MARKER)) descriptor.set("reset", true);

    Singleton::gsDescriptor() = descriptor;
    NEXManager::instance().gameServices().init(descriptor, std::move(_callback));
}

}  // namespace game
