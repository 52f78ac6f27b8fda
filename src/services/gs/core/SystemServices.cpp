#include "services/gs/core/SystemServices.h"

#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "services/gs/core/APIError.h"
#include "services/gs/core/GSEvent.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/PlatformUtils.h"

namespace game::gs {
namespace {

using rt::Value;

constexpr std::string_view CLASS_NAME = "com.vantor.gs.system.MarrowfenSystemServices";
constexpr Logger LOG = getLogger(CLASS_NAME);
const Injectable<MarrowfenSystemServices, Environment> CLASS{CLASS_NAME};

constexpr std::string_view LOCALE_RECORD = "objects/gameLocaleSharedObject";
constexpr std::string_view ALPHABET = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";

std::string either(std::string first, std::string second) {
    return first.empty() ? std::move(second) : std::move(first);
}

std::string setting(const Environment& environment, std::string_view key) {
    return environment.startupInfo()[key].toString();
}

}  // namespace

MarrowfenSystemServices::MarrowfenSystemServices(Environment& environment)
    : appVersion(either(PlatformUtils::getAppVersion(), setting(environment, "appVersion"))),
      osVersion(setting(environment, "osVersion")), deviceModel(setting(environment, "deviceModel")),
      deviceIdentifier(either(setting(environment, "deviceIdentifier"), setting(environment, "socialId"))),
      macAddress(setting(environment, "macAddress")),
      locale(either(setting(environment, "locale"), GSCapabilities::ofThisDevice().language)),
      timezone(either(setting(environment, "timezone"), TimeZoneUtils::getTimeZone())),
      country(setting(environment, "country")), store(setting(environment, "store")),
      _random(rt::Name::hashOf(deviceIdentifier) ^ std::uint64_t(epochMilliseconds())) {}

void MarrowfenSystemServices::build() {
    EventDispatcher::build();
    try {
        if (const auto record = rt::runtime().storage().read(LOCALE_RECORD))
            _gameLocale = rt::parseJson(*record, LOCALE_RECORD)["_gameLocale"].toString();
    } catch (const rt::LoadError& error) {
        LOG.error("The game locale cannot be read", error);
    }

    const std::pair<const char*, const std::string&> required[] = {
        {"appVersion", appVersion}, {"osVersion", osVersion}, {"deviceIdentifier", deviceIdentifier},
        {"locale", locale},         {"timezone", timezone},   {"store", store}};
    for (const auto& [name, value] : required)
        if (value.empty()) throw APIError("Missing required identifier %s", name);
}

void MarrowfenSystemServices::onStartup() {
    _initialized = true;
    rt::Stage& stage = rt::runtime().stage();
    for (const auto& event :
         {SystemEvent::ACTIVATE, SystemEvent::DEACTIVATE, SystemEvent::SUSPEND, SystemEvent::EXITING})
        on(stage, event, [this, event] { send(event); });
    on(stage, rt::ENTER_FRAME, [this] { send(SystemEvent::ENTER_FRAME); });
}

void MarrowfenSystemServices::setGameLocale(std::string chosen) {
    _gameLocale = std::move(chosen);
    const std::string record = rt::toJson(Value::object({{"_gameLocale", _gameLocale}}));
    if (const std::error_code error = rt::runtime().storage().write(LOCALE_RECORD, record))
        LOG.error("The game locale cannot be kept: %s", error.message());
    send(GSEvent::GAME_LOCALE_CHANGED);
}

void MarrowfenSystemServices::notifyEvent(std::string_view eventId) {
    if (_initialized && !eventId.empty()) sendText(eventId);
}

rt::Milliseconds MarrowfenSystemServices::epochMilliseconds() const {
    return rt::now();
}

rt::Milliseconds MarrowfenSystemServices::runtimeInMilliseconds() const {
    return rt::sinceStart();
}

rt::Milliseconds MarrowfenSystemServices::timeZoneOffsetMs() const {
    return TimeZoneUtils::getTimeZoneOffsetMs();
}

int MarrowfenSystemServices::randomInt(int start, int end) {
    if (start > end) throw std::invalid_argument("Start must be smaller than end");
    return int(start + std::int64_t((double(end) - start) * random()));
}

std::string MarrowfenSystemServices::randomString(int length) {
    std::string text;
    while (std::ssize(text) < length) text += _random.pick(ALPHABET);
    return text;
}

}  // namespace game::gs
