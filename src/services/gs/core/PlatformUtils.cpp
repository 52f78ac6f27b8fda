#include "services/gs/core/PlatformUtils.h"

#include "runtime/Runtime.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/core/APIError.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/Utils.h"
#include "services/texts/LocalizationUtil.h"

#include <ctime>

namespace game::gs {
namespace {

using rt::Value;

constexpr Logger LOG = getLogger("com.vantor.gs.util.NEXHandler");
constexpr const char* DEVICE_EXTENSION = "com.vantor.mobile.VantorMobile";

constexpr struct {
    std::string_view abbreviation;
    int minutes;
    bool summerTime;
} ZONES[] = {{"HAST", -600, false}, {"HADT", -540, true}, {"AKST", -540, false}, {"ASDT", -480, true},
             {"PST", -480, false},  {"PDT", -420, true},  {"MST", -420, false},  {"MDT", -360, true},
             {"CST", -360, false},  {"CDT", -300, true},  {"EST", -300, false},  {"EDT", -240, true},
             {"AST", -240, false},  {"ADT", -180, true},  {"NST", -210, false},  {"NDT", -150, true},
             {"BST", 60, false},    {"GMT", 0, true}};

std::map<std::string, const NEXHandler::Extension*>& extensions() {
    static std::map<std::string, const NEXHandler::Extension*> all;
    return all;
}

Value deviceInfo(NEXHandler::Arguments) {
    const auto device = Singleton::vantorMobile().deviceInfo();
    return Value::object({{"judi", device.judi},
                          {"deviceId", device.deviceId},
                          {"deviceModel", device.deviceModel},
                          {"deviceFamily", device.deviceFamily},
                          {"osVersion", device.osVersion},
                          {"systemVersion", device.systemVersion},
                          {"macAddress", device.macAddress},
                          {"androidId", device.androidId},
                          {"idfa", device.idfa},
                          {"identifierForVendor", device.identifierForVendor},
                          {"advertisingIdentifier", device.advertisingIdentifier}});
}

Value appInstalled(NEXHandler::Arguments scheme) {
    return Singleton::vantorMobile().appInstalled(scheme[0].text());
}

const NEXHandler::Extension DEVICE{DEVICE_EXTENSION,
                                   {{"deviceInfo", deviceInfo}, {"appInstalled", appInstalled}}};

int utcOffsetMinutesIn2011(int month) {
    std::tm midnight{.tm_mday = 1, .tm_mon = month - 1, .tm_year = 111, .tm_isdst = -1};
    std::mktime(&midnight);
    return int(midnight.tm_gmtoff / 60);
}

}  // namespace

GSCapabilities GSCapabilities::ofThisDevice() {
    const char* maker = PlatformUtil::isAndroid() ? "Android Linux" : PlatformUtil::isiOS() ? "iOS" : "Linux";
    return {maker, PlatformUtil::isWeb() ? "PlugIn" : "Desktop",
            std::string(LocalizationUtil::preferredLanguage())};
}

std::string_view PlatformUtils::getPlatform(const GSCapabilities& capabilities) {
    const std::string manufacturer = StringUtils::toLowerCase(capabilities.manufacturer);
    for (const std::string_view phone : {PLATFORM_ANDROID, PLATFORM_IOS})
        if (manufacturer.find(phone) != manufacturer.npos) return phone;
    return StringUtils::toLowerCase(capabilities.playerType) == PLATFORM_DESKTOP ? PLATFORM_DESKTOP
                                                                                 : PLATFORM_WEB;
}

bool PlatformUtils::isMobile() {
    return getPlatform() != PLATFORM_WEB;
}

std::string PlatformUtils::getAppVersion() {
    return Singleton::gameConfig().descriptor["versionNumber"].toString();
}

std::string PlatformUtils::getLocale(const GSCapabilities& capabilities) {
    const std::string_view platform = getPlatform(capabilities);
    if (platform == PLATFORM_ANDROID || platform == PLATFORM_IOS) return capabilities.language;
    std::string locale = Singleton::gameConfig().LAUNCHVARS["fb_user_locale"].toString();
    if (const std::size_t gap = locale.find('_'); gap != locale.npos) locale[gap] = '-';
    return locale;
}

Value PlatformUtils::getDeviceInfo() {
    const NEXHandler device(DEVICE_EXTENSION);
    if (!device.isAvailable()) throw APIError("VantorMobile is not available");
    return device.call("deviceInfo");
}

// ---- time zones ----

std::string TimeZoneUtils::getTimeZone() {
    return timeZoneOf(rt::runtime().time().utcOffsetMinutes(), isObservingDTS());
}

std::string TimeZoneUtils::timeZoneOf(int minutes, bool summerTime) {
    for (const auto& zone : ZONES)
        if (zone.minutes == minutes && zone.summerTime == summerTime) return std::string(zone.abbreviation);
    return sprintf("GMT%s%02d%02d", minutes < 0 ? "-" : "+", std::abs(minutes) / 60, std::abs(minutes) % 60);
}

bool TimeZoneUtils::isObservingDTS() {
    const int now = rt::runtime().time().utcOffsetMinutes();
    return now == utcOffsetMinutesIn2011(8) && now != utcOffsetMinutesIn2011(2);
}

std::int64_t TimeZoneUtils::getTimeZoneOffsetMs() {
    return rt::runtime().time().utcOffsetMinutes() * 60'000;
}

// ---- extensions ----

NEXHandler::Extension::Extension(std::string className, Members members, Events events)
    : _className(std::move(className)), _members(std::move(members)), _events(std::move(events)),
      _replaced(std::exchange(extensions()[_className], this)) {}

NEXHandler::Extension::~Extension() {
    extensions().erase(_className);
    if (_replaced) extensions()[_className] = _replaced;
}

NEXHandler::NEXHandler(std::string className) : _className(std::move(className)) {
    static std::set<std::string> missed;
    if (!isAvailable() && missed.insert(_className).second)
        LOG.warn("Unable to grab NEX class %s using reflection", _className);
}

bool NEXHandler::isAvailable() const {
    return extensions().contains(_className);
}

bool NEXHandler::callExists(std::string_view name) const {
    return isAvailable() && extensions()[_className]->_members.contains(name);
}

Value NEXHandler::call(std::string_view name, std::initializer_list<Value> arguments) const {
    if (!callExists(name)) return {};
    return extensions()[_className]->_members.find(name)->second({arguments.begin(), arguments.size()});
}

rt::EventDispatcher* NEXHandler::events() const {
    return isAvailable() && extensions()[_className]->_events ? &extensions()[_className]->_events()
                                                              : nullptr;
}

}  // namespace game::gs
