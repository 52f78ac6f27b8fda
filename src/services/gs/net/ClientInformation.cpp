#include "services/gs/net/ClientInformation.h"

#include "services/gs/core/GSEvent.h"
#include "services/gs/core/PlatformUtils.h"

namespace game::gs {

using rt::Value;

static const Injectable<ClientInformationService, Environment, SystemServices, DeviceOnly, OOBManager,
                        StateManager>
    CLASS{"com.vantor.gs.services.ClientInformationService"};

static Value judi() {
    return PlatformUtils::isMobile() ? PlatformUtils::getDeviceInfo()["judi"] : Value();
}

void ClientInformationService::build() {
    _handle = _persistence.registerObject(*this);
    _oob.registerSource("h", *this);
    on(_system, GSEvent::GAME_LOCALE_CHANGED, [this] { _news = News::Untold; });
}

void ClientInformationService::setIdentifier(std::string_view name, Value value) {
    if (_identifiers[name] == value) return;
    _identifiers.set(name, std::move(value));
    _persistence.persist(*this);
    _news = News::Untold;
}

Value ClientInformationService::getMap() const {
    Value map = Value::object({{"appVersion", _system.appVersion},
                               {"osVersion", _system.osVersion},
                               {"deviceModel", _system.deviceModel},
                               {"deviceId", _system.deviceIdentifier},
                               {"store", _system.store},
                               {"macAddress", _system.macAddress},
                               {"locale", _system.gameLocale()},
                               {"timezone", _system.timezone},
                               {"country", _system.country},
                               {"platform", PlatformUtils::getPlatform()},
                               {"socialId", _state.socialId()}});
    map.set("judi", judi());
    for (const auto& [name, value] : _identifiers.members()) map.set(name, value);
    return map;
}

Value ClientInformationService::oobBuildRequest() {
    using namespace ClientInformationNames;
    if (_news == News::Done) return {};
    _news = News::HandedOut;

    Value part = Value().set(Arbitrary, Value::object());
    part.set({Version, ApiVersion}, API_VERSION)
        .set({Version, StateVersion}, _environment.startupInfo()["version"])
        .set({Version, AppVersion}, _system.appVersion)
        .set({Version, OsVersion}, _system.osVersion)
        .set({Version, StoreVersion}, _system.store)
        .set({Device, DeviceModel}, _system.deviceModel)
        .set({Device, DeviceIdentifier}, _system.deviceIdentifier)
        .set({Device, DeviceMacAddress}, _system.macAddress)
        .set({Device, DeviceJudi}, judi())
        .set({Device, DevicePlatform}, PlatformUtils::getPlatform())
        .set({Locale, GameLocale}, _system.gameLocale())
        .set({Locale, TimeZone}, _system.timezone)
        .set({Locale, Country}, _system.country);
    for (const auto& [name, value] : _identifiers.members())
        if (value.toBool()) part.set({Arbitrary, name}, value);
    return part;
}

void ClientInformationService::oobProcessResponse(const Value&) {
    if (_news == News::HandedOut) _news = News::Done;
}

void ClientInformationService::recover(std::string_view, int, const Value& blob) {
    if (blob["i"].isObject()) _identifiers = blob["i"];
    if (_identifiers.has(ACCESS_TOKEN)) _persistence.persist(*this);
}

Value ClientInformationService::persist(std::string_view) {
    return Value::object({{"i", Value(_identifiers).set(ACCESS_TOKEN, {})}});
}

}  // namespace game::gs
