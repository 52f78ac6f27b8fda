#include "data/formats/Json.h"
#include "features/settings/HelpDesk.h"
#include "features/social/SocialInterface.h"
#include "runtime/net/Http.h"
#include "services/GameConfig.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "services/gs/net/ServerInformation.h"
#include "services/player/User.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game::PlatformUtil {
namespace {

// A browser's user agent also contains the names of other browsers, so the last match in this table wins.
constexpr std::pair<std::string_view, std::string_view> BROWSERS[] = {
    {"Safari", "Safari"}, {"Firefox", "Firefox"},
    {"Chrome", "Chrome"}, {"MSIE", "Internet Explorer"},
    {"Opera", "Opera"},   {"Trident/", "Internet Explorer"},
    {"Edge", "Edge"}};

std::string describeDevice() {
    const auto device = Singleton::vantorMobile().deviceInfo();
    if (!isSimulator()) return device.deviceModel + "_" + device.osVersion;
    const rt::Value& userAgent = Singleton::gameConfig().LAUNCHVARS["userAgent"];
    return userAgent.isText() ? browserName(userAgent.text()) : "[No page to ask]";
}

void openWithQuery(const std::string& configuredAddress, std::string_view builtInSetting) {
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
    const std::string builtIn = Singleton::gameConfig().descriptor[builtInSetting].toString();
    Singleton::openPage((configuredAddress.empty() ? builtIn : configuredAddress) + supportQuery());
}

}  // namespace

void sendToCS() {
    openWithQuery(BootstrapConfig::getFeaturesConfig()->cs_url, "supportUrl");
}

void sendToTerms() {
    openWithQuery(BootstrapConfig::getFeaturesConfig()->tos_url, "termsUrl");
}

std::string supportQuery() {
    const SocialInterface& social = Singleton::socialInterface();
    const rt::Value player = HelpDesk::withPossessions(rt::Value::object({{"clientId", gs::playerAlias()}}));
    return "fbid=" +
           rt::urlEncode(social.isFacebookConnected() ? SocialDataManager::instance().me().profile().fbUid
                                                      : "Guest") +
           "&device=" + rt::urlEncode(describeDevice()) +
           "&version=" + rt::urlEncode(Singleton::gameConfig().VERSION) +
           "&extra=" + rt::urlEncode(rt::toJson(player));
}

std::string browserName(std::string_view userAgent) {
    std::string_view name = "[Unknown Browser]";
    for (const auto& [mark, browser] : BROWSERS)
        if (userAgent.find(mark) != userAgent.npos) name = browser;
    return std::string(name);
}

}  // namespace game::PlatformUtil
