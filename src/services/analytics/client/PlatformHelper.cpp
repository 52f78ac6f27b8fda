#include "services/analytics/client/PlatformHelper.h"

#include "data/StringUtil.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/analytics/client/AnalyticsStores.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"

namespace game {
namespace {

using rt::Value;

// A browser's user agent also names older browsers, so browserOf takes the last match in this table.
constexpr std::pair<std::string_view, std::string_view> BROWSERS[] = {{"Safari", "Safari"},
                                                                      {"Firefox", "Firefox"},
                                                                      {"Chrome", "Chrome"},
                                                                      {"MSIE", "Internet Explorer"},
                                                                      {"Trident/", "Internet Explorer"},
                                                                      {"Edge", "Edge"},
                                                                      {"Opera", "Opera"}};

struct Required {
    const char *key, *called;
};
constexpr Required PHONE[] = {
    {"deviceFamily", "Device family"}, {"deviceModel", "Device model"}, {"os", "OS"}};
constexpr Required PAGE[] = {{"platformName", "Platform name"},
                             {"browserName", "Browser name"},
                             {"browserVersion", "Browser version"}};

const Value& demand(const Value& values, Required attribute) {
    if (values[attribute.key].isNothing())
        throw std::runtime_error("AnalyticsManager - " + std::string(attribute.called) + " is empty");
    return values[attribute.key];
}

Value macAddressIn(const Value& values) {
    for (const char* key : {"macAddress", "macaddress", "macadress", "macAdress"})
        if (values[key].toBool()) return values[key];
    return {};
}

Value pageData() {
    const Value& launch = Singleton::gameConfig().LAUNCHVARS;
    const bool hasPage = launch["userAgent"].isText();
    const TrackingConfig::Browser none{"No external interface", "No external interface"};
    const auto [name, version] = hasPage ? TrackingConfig::browserOf(launch["userAgent"].text()) : none;
    Value data = Value::object({{"facebookId", launch.has("fb_user_id") ? launch["fb_user_id"] : 0},
                                {"platformName", "Linux"},
                                {"browserName", name},
                                {"browserVersion", version}});
    if (const auto address = rt::StringUtil::split(launch["href"].text(), '?'); launch.has("fb_user_id"))
        data.set("source", address.size() > 1 ? address[1] : "");
    return data;
}

}  // namespace

std::string_view TrackingConfig::currentPlatform() {
    const std::string& vendor = Singleton::gameConfig().VENDOR;
    if (vendor == VendorFlag::APPLE) return IOS_PLATFORM;
    if (vendor == VendorFlag::GOOGLE) return ANDROID_PLATFORM;
    return vendor == VendorFlag::AMAZON ? AMAZON_PLATFORM : FACEBOOK_PLATFORM;
}

std::string TrackingConfig::appId() {
    return Singleton::gameConfig().platformSettings()["analyticsAppId"].toString();
}

Value TrackingConfig::initData() {
    if (currentPlatform() == FACEBOOK_PLATFORM) return pageData();
    const DeviceInfo device = Singleton::vantorMobile().deviceInfo();
    Value data = Value::object();
    const auto add = [&data](const char* key, const std::string& text) {
        data.set(key, text.empty() ? Value() : text);
    };
    if (currentPlatform() == IOS_PLATFORM) {
        add("os", device.systemVersion);
        add("idfv", device.identifierForVendor);
        add("idfa", device.advertisingIdentifier);
    } else {
        add("os", device.osVersion);
        add("androidId", device.androidId);
        add("gs_android_id", device.deviceId);
    }
    add("deviceFamily", device.deviceFamily);
    add("deviceModel", device.deviceModel);
    add("imei", device.imei);
    add("macAddress", device.macAddress);
    add("judiId", device.judi);
    add("judi", device.judi);
    return data;
}

TrackingConfig::Browser TrackingConfig::browserOf(std::string_view userAgent, Browsers known) {
    const auto fourAfter = [&](std::string_view mark, std::size_t skipped) {
        return std::string(
            userAgent.substr(std::min(userAgent.size(), userAgent.find(mark) + mark.size() + skipped), 4));
    };
    Browser browser;
    for (const auto& [mark, name] : BROWSERS) {
        if (userAgent.find(mark) == userAgent.npos) continue;
        if (known == Browsers::Older && (mark == "Trident/" || mark == "Edge")) continue;
        browser.name = name;
        browser.version = mark != "Trident/"                        ? fourAfter(mark, 1)
                          : userAgent.find("rv:") != userAgent.npos ? fourAfter("rv:", 0)
                                                                    : "11";
    }
    return browser;
}

PlatformHelper PlatformHelper::getPlatformHelper(const Value& values) {
    PlatformHelper helper;
    helper._ids = Value::object();
    helper._source = values["source"].toString();
    const auto knowBy = [&](const char* key, const Value& id) {
        helper._ids.set(key, id.toBool() ? id : Value());
    };
    knowBy("facebookId", values["facebookId"]);
    if (PlatformUtil::isiOS()) {
        helper._name = "iOS";
        helper._userId = values["idfv"].toString(macAddressIn(values).toString());
        knowBy("macAddress", macAddressIn(values));
        for (const char* key : {"idfv", "idfa"}) knowBy(key, values[key]);
    } else {
        const char* key = PlatformUtil::isAndroid() ? "androidId" : "facebookId";
        helper._name = PlatformUtil::isAndroid() ? "Android" : "Facebook";
        helper._userId = demand(values, {key, "User ID"}).toString();
        helper._ids.set(key, values[key]);
    }
    helper._attributes = helper._ids;
    for (const Required& attribute : helper._name == "Facebook" ? PAGE : PHONE)
        helper._attributes.set(attribute.key, demand(values, attribute));
    helper._attributes.set("judiId", values["judiId"]);
    return helper;
}

std::string PlatformHelper::getRealUserId() const {
    return _name == "Facebook" ? _userId : UserIdHelper(_userId).originalUserId();
}

}  // namespace game
