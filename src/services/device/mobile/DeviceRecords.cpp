#include "services/device/mobile/DeviceRecords.h"

#include "data/Errors.h"
#include "data/formats/Json.h"

namespace game {

const rt::FieldList& DeviceInfo::fields() {
    using D = DeviceInfo;
    static const rt::FieldList list{{"deviceToken", &D::deviceToken},
                                    {"deviceId", &D::deviceId},
                                    {"judi", &D::judi},
                                    {"androidId", &D::androidId},
                                    {"identifierForVendor", &D::identifierForVendor},
                                    {"advertisingIdentifier", &D::advertisingIdentifier},
                                    {"idfa", &D::idfa},
                                    {"idfaIsEnabled", &D::idfaIsEnabled},
                                    {"deviceModel", &D::deviceModel},
                                    {"deviceFamily", &D::deviceFamily},
                                    {"os", &D::os},
                                    {"osVersion", &D::osVersion},
                                    {"systemVersion", &D::systemVersion},
                                    {"abi", &D::abi},
                                    {"imei", &D::imei},
                                    {"ipAddress", &D::ipAddress},
                                    {"macAddress", &D::macAddress},
                                    {"connectionType", &D::connectionType}};
    return list;
}

const rt::FieldList& SystemInformation::fields() {
    static const rt::FieldList list{{"deviceMemoryRam", &SystemInformation::deviceMemoryRam}};
    return list;
}

const rt::FieldList& SafeAreaInset::fields() {
    using S = SafeAreaInset;
    static const rt::FieldList list{
        {"top", &S::top}, {"bottom", &S::bottom}, {"left", &S::left}, {"right", &S::right}};
    return list;
}

DisplayCutoutMode displayCutoutModeOf(int value) {
    if (value < 0 || value > int(DisplayCutoutMode::NEVER))
        throw rt::LoadError("The display cutout mode is invalid");
    return DisplayCutoutMode(value);
}

NotificationChannel NotificationChannel::createWithObject(const rt::Value& record) {
    const auto text = [&](std::string_view key) { return record[key].toString(); };
    if (text("channelId").empty() || text("channelName").empty())
        throw rt::LoadError("There are missing values during NotificationChannel creation with object");
    return {text("channelId"), text("channelName"), text("channelDescription"), text("groupId"),
            text("groupName")};
}

std::string NotificationChannel::toJson() const {
    rt::Value record = rt::Value::object({{"channelId", id}, {"channelName", name}});
    if (!description.empty()) record.set("channelDescription", description);
    if (!groupId.empty()) record.set("channelGroupId", groupId);
    if (!groupName.empty()) record.set("channelGroupName", groupName);
    return rt::toJson(record);
}

const rt::FieldList& AdNetworkEvent::fields() {
    using A = AdNetworkEvent;
    static const rt::FieldList list{{"id", &A::id},
                                    {"analyticsParams", &A::analyticsParams},
                                    {"logInfo", &A::logInfo},
                                    {"logError", &A::logError}};
    return list;
}

AdNetworkEvent AdNetworkATTEvent(TrackingStatus status, std::string_view advertisingIdentifier) {
    using enum TrackingStatus;
    AdNetworkEvent event{"AppleAdTrackingTransparencyEvent"};
    if (status == UNSUPPORTED) return event;
    const char* word = status == AUTHORIZED   ? "AUTHORIZED"
                       : status == DENIED     ? "DENIED"
                       : status == RESTRICTED ? "RESTRICTED"
                                              : "NOT_DETERMINED";
    event.analyticsParams = rt::Value::object({{"adTrackingStatus", word}, {"idfa", advertisingIdentifier}});
    return event;
}

AdNetworkEvent AdNetworkSKEvent(std::string_view calledMethod, const rt::Value& answer) {
    return {"AppleSkAdNetworkEvent",
            answer["code"] == -1 ? rt::Value() : rt::Value::object({{"calledMethod", calledMethod}}),
            answer["logInfo"].toString(), answer["logError"].toString()};
}

AdNetworkEvent RegisterForAttributionEvent(const rt::Value& answer) {
    return AdNetworkSKEvent("registerAppForAdNetworkAttribution", answer);
}

AdNetworkEvent UpdateConversionScoreEvent(const rt::Value& answer) {
    AdNetworkEvent event = AdNetworkSKEvent("updateConversionScore", answer);
    if (event.analyticsParams.isObject())
        event.analyticsParams.set("conversionScoreUpdateValue", answer["conversionValue"])
            .set("conversionScoreUpdateReason", "InAppPurchase");
    return event;
}

}  // namespace game
