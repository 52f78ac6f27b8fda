#include "services/analytics/purchases/GSPlatformHelper.h"

#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/analytics/client/PlatformHelper.h"
#include "services/gs/GS.h"
#include "services/gs/core/APIError.h"
#include "services/gs/core/PlatformUtils.h"

namespace game::gs {
namespace {

using rt::Value;

Value ifKnown(const Value& id) {
    return id.toBool() ? id : Value();
}

std::string queryOf(const Value& attributes, std::initializer_list<const char*> names) {
    std::string query;
    for (const char* name : names)
        query.append("&").append(name).append("=").append(attributes[name].toString());
    return query;
}

class PhoneHelper : public GSPlatformHelper {
public:
    explicit PhoneHelper(const Value& analytics) : GSPlatformHelper(analytics) {}

    std::string getRealUserId() const override {
        constexpr std::string_view KEY = "com.vantor.gs.analytics.PlatformHelper";
        GS& client = Singleton::gs();
        if (!client.recover(KEY)["storedUserId"].toBool())
            client.persist(KEY, 1, Value::object({{"storedUserId", getUserId()}}));
        return client.recover(KEY)["storedUserId"].toString();
    }
    Value getAllAtributes() const override {
        return getAllUserId()
            .set("deviceFamily", _device["deviceFamily"])
            .set("deviceModel", _device["deviceModel"])
            .set("os", _device["systemVersion"]);
    }

protected:
    Value idsOfAnyPhone() const {
        const std::string socialId = Singleton::gs().socialId();
        return Value::object()
            .set("macAddress", ifKnown(_device["macAddress"]))
            .set("facebookId", socialId.starts_with("fb") ? socialId.substr(2) : Value());
    }

    const Value _device = PlatformUtils::getDeviceInfo();
};

class AndroidPlatformHelper final : public PhoneHelper {
public:
    using PhoneHelper::PhoneHelper;

    std::string_view getPlatformName() const override { return "Android"; }
    std::string getUserId() const override { return _device["androidId"].toString(); }
    Value getAllUserId() const override { return idsOfAnyPhone().set("androidId", getUserId()); }
    std::string getQueryString() const override {
        return queryOf(getAllAtributes(), {"deviceFamily", "os", "deviceModel", "macAddress", "facebookId"});
    }
    std::string getAdvertisingId() const override {  // read anew, as it may arrive long after the start
        return PlatformUtils::getDeviceInfo()["idfa"].toString();
    }
};

class iOSPlatformHelper final : public PhoneHelper {
public:
    using PhoneHelper::PhoneHelper;

    std::string_view getPlatformName() const override { return "iOS"; }
    std::string getUserId() const override {
        return ifKnown(_device["identifierForVendor"]).toString(_device["macAddress"].toString());
    }
    Value getAllUserId() const override {
        return idsOfAnyPhone()
            .set("idfa", ifKnown(_device["advertisingIdentifier"]))
            .set("idfv", ifKnown(_device["identifierForVendor"]));
    }
    std::string getQueryString() const override {
        return queryOf(getAllAtributes(),
                       {"deviceFamily", "os", "deviceModel", "macAddress", "idfv", "idfa", "facebookId"});
    }
    bool canRecordTransaction() const override { return false; }
    std::string getAdvertisingId() const override { return _device["advertisingIdentifier"].toString(); }
};

// Used on the web page and on the desktop.
class FacebookPlatformHelper final : public GSPlatformHelper {
public:
    explicit FacebookPlatformHelper(const Value& analytics) : GSPlatformHelper(analytics) {
        if (analytics["facebookId"].isNothing()) throw APIError("userId is not defined");
    }

    std::string_view getPlatformName() const override { return "Facebook"; }
    std::string getUserId() const override { return _analytics["facebookId"].toString(); }
    std::string getRealUserId() const override { return getUserId(); }
    Value getAllUserId() const override { return Value::object({{"facebookId", getUserId()}}); }
    Value getAllAtributes() const override {
        const auto [name, version] = TrackingConfig::browserOf(
            Singleton::gameConfig().LAUNCHVARS["userAgent"].text(), TrackingConfig::Browsers::Older);
        return getAllUserId()
            .set("platformName", "Linux")
            .set("browserName", ifKnown(name))
            .set("browserVersion", ifKnown(version));
    }
    std::string getQueryString() const override {
        return queryOf(getAllAtributes(), {"platformName", "browserVersion", "browserName"});
    }
};

}  // namespace

std::unique_ptr<GSPlatformHelper> PlatformHelperFactory::getPlatformHelper(const Value& analytics) {
    const std::string_view platform = PlatformUtils::getPlatform();
    if (platform == PlatformUtils::PLATFORM_ANDROID)
        return std::make_unique<AndroidPlatformHelper>(analytics);
    if (platform == PlatformUtils::PLATFORM_IOS) return std::make_unique<iOSPlatformHelper>(analytics);
    return std::make_unique<FacebookPlatformHelper>(analytics);
}

}  // namespace game::gs
