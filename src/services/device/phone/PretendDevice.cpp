// The device services: the phone's data, its permissions and dialogs, and its notifications.
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/device/HostMachine.h"
#include "services/device/PlatformUtil.h"
#include "services/device/mobile/VantorMobile.h"
#include "services/device/phone/Extension.h"

namespace game {
namespace {

using rt::Value;

constexpr std::string_view NOTIFICATIONS = RuntimePermissions::POST_NOTIFICATION;
constexpr std::string_view NO_ADVERTISING_ID = "00000000-0000-0000-0000-000000000000";
constexpr std::int64_t MEMORY = 8'000'000'000;
constexpr int NATIVE_UNSUPPORTED = -2;

Value without(const Value& list, const std::function<bool(const Value&)>& unwanted) {
    Value rest = Value::array();
    for (const Value& item : list.elements())
        if (!unwanted(item)) rest.add(item);
    return rest;
}

class PretendDevice : public Extension {
    Functions functions() override {
        return {
            {"getDeviceInfo", [this](Arguments) { return deviceInfo(); }},
            {"getSystemInformation",
             [](Arguments) {
                 return Value().set("deviceMemoryRam",
                                    Phone::script().device["deviceMemoryRam"].toInt64(MEMORY));
             }},
            {"getSafeAreaInset",
             [](Arguments) { return Value(Phone::script().device["safeAreaInset"]).set("right", 0); }},
            {"screenSize", answers(5.5)},
            {"isTablet", answers(false)},
            {"isPlayingExternalMusic", answers(false)},
            {"appInstalled",
             [](Arguments given) {
                 const Value& apps = Singleton::gameConfig().descriptor["installedApps"];
                 return Value(std::ranges::count(apps.elements(), given[0]) > 0);
             }},
            {"nativeLog", nothing()},
            {"vibrate", nothing()},
            {"startImmersiveMode", nothing()},
            {"setDisplayCutoutMode", nothing()},
            {"setNEXDebug", nothing()},
            {"writeBytes", &writeBytes},

            {"scheduleLocalNotification",
             does([this](Arguments given) { keep("planned", Value(kept()["planned"]).add(given[0])); })},
            {"presentLocalNotificationNow",
             does([this](Arguments given) { present(Value::array({given[0]})); })},
            {"cancelLocalNotification", does([this](Arguments given) {
                 keep("planned", without(kept()["planned"], [&](const Value& n) { return n == given[0]; }));
             })},
            {"cancelAllLocalNotifications", does([this](Arguments) {
                 collectDueNotifications();
                 keep("planned", {});
             })},
            {"scheduledLocalNotifications", recalls("planned")},
            {"setScheduledLocalNotifications", keeps("planned")},
            {"createDefaultNotificationChannel", does([this](Arguments given) {
                 addChannel({"default", given.text(0), given.text(1)});
             })},
            {"createNotificationChannel",
             does([this](Arguments given) { addChannel(channelOf(rt::parseJson(given.text(0)))); })},
            {"deleteNotificationChannel",
             does([this](Arguments given) { keep("channels", channelsBut(given.text(0))); })},
            {"getNotificationChannels", [this](Arguments) { return rt::toJson(channelsBut("")); }},
            {"applicationIconBadgeNumber", recalls("badge")},
            {"setApplicationIconBadgeNumber", keeps("badge")},
            {"clearBadgeCount", keeps("badge")},
            {"registerForNotifications", does([this](Arguments) { askToNotify(); })},
            {"requestNotificationsPermission", does([this](Arguments) { askToNotify(); })},
            {"unregisterRemoteNotifications", keeps("registered")},
            {"notificationsAllowed", [this](Arguments) { return mayNotify(); }},

            {"showNativePopup", does([this](Arguments given) { showDialog(given); })},
            {"dismissNativePopup", does([](Arguments) { Phone::instance().withdraw("dialog"); })},
            {"launchSettingsApp",
             does([this](Arguments) { askFor({std::string(NOTIFICATIONS)}, [](bool) {}); })},
            {"setPasteboardValue",
             does([this](Arguments given) { _pasteboards.set(given.text(0), given[1]); })},
            {"getPasteboardValue", [this](Arguments given) { return _pasteboards[given.text(0)]; }},
            {"blacklistSharingApps", nothing()},
            {"share", does([this](Arguments given) { share(given); })},
            {"requestPlatformPermissions", does([this](Arguments given) { requestPermissions(given[0]); })},
            {"hasPlatformPermission",
             [this](Arguments given) { return kept()["permissions"][given.text(0)] == true; }},
            {"shouldShowRequestPermissionRationale",
             [this](Arguments given) { return kept()["permissions"][given.text(0)] == false; }},

            {"registerAppForAdNetworkAttribution", answers(attribution())},
            {"registerAdNetworkPurchase", answers(attribution().set("conversionValue", 1))},
            {"showAdNetworkTrackingConsentDialog",
             does([this](Arguments given) { askToTrack(retain(given.at(0))); })},
            {"getAdNetworkAuthTrackingStatus", [this](Arguments) { return trackingStatus(); }},
        };
    }

    void opened() override {
        rt::Stage& stage = rt::runtime().stage();
        on(stage, rt::LOW_MEMORY, [this] { send(STATUS, {"LOW_MEMORY_WARNING"}); });
        on(stage, rt::ACTIVATE, [this] { collectDueNotifications(); });
        on(HostMachine::instance(), HostMachine::NETWORK_CHANGE,
           [this] { raise("CONNECTIVITY_CHANGED", connectionType()); });
        on(Phone::instance(), Phone::OPEN_URL, [this](const std::string& url) { tell("onOpenURL", {url}); });
        raise("DEVICE_INFO_READY");
    }

    Function recalls(std::string key) {
        return [this, key](Arguments) { return kept()[key]; };
    }
    Function keeps(std::string key) {
        return does([this, key](Arguments given) { keep(key, given[0]); });
    }

    // ---- the phone's data ----

    static std::string connectionType() {
        return std::string(isOnline() ? VantorMobile::CONNECTION_TYPE_WIFI
                                      : VantorMobile::CONNECTION_TYPE_NONE);
    }

    Value deviceInfo() {
        const std::string& id = HostMachine::instance().deviceId();
        DeviceInfo info{.deviceId = id,
                        .judi = id,
                        .deviceModel = "Window",
                        .deviceFamily = "Window",
                        .os = PlatformUtil::isiOS() ? "iOS" : "android",
                        .osVersion = "13",
                        .systemVersion = "13",
                        .connectionType = connectionType()};
        if (kept()["registered"].toBool()) info.deviceToken = rt::md5("push" + id);
        if (PlatformUtil::isiOS()) {
            info.identifierForVendor = id;
            info.advertisingIdentifier =
                trackingStatus() == int(TrackingStatus::AUTHORIZED) ? rt::md5("ads" + id) : NO_ADVERTISING_ID;
        } else {
            info.androidId = id;
            info.idfa = NO_ADVERTISING_ID;
            info.abi = "x86_64";
        }
        Value record = rt::writeRecord(info);
        for (const auto& [key, value] : Phone::script().device.members()) record.set(key, value);
        return record;
    }

    static Native writeBytes(Arguments given) {
        const std::error_code error = rt::runtime().storage().write(given.text(1), given.text(0));
        return error ? Native(error.message()) : Native();
    }

    // ---- notifications ----

    // Android shows notifications until the player forbids them, iOS only after the player has allowed them.
    bool mayNotify() { return kept()["permissions"][NOTIFICATIONS].toBool(!PlatformUtil::isiOS()); }

    void collectDueNotifications() {
        const auto isDue = [now = rt::now()](const Value& n) { return n["fireDate"].toInt64() <= now; };
        const Value due = without(kept()["planned"], std::not_fn(isDue));
        if (due.empty()) return;
        keep("planned", without(kept()["planned"], isDue));
        present(due);
    }

    void present(const Value& notifications) {
        if (!mayNotify()) return;
        Question sheet{
            .kind = "notification", .title = text("phone_notifications"), .choices = {"open", "dismiss"}};
        for (const Value& n : notifications.elements())
            sheet.rows.push_back({n["alertTitle"].toString("Hollowmere"), n["alertBody"].toString()});
        ask(std::move(sheet), [this, notifications](const Answer& answer) {
            if (answer.choice != "open") return;
            for (Value n : notifications.elements())
                tell("onNotification",
                     {NotificationEvent::LOCAL_NOTIFICATION.name.text(), n.set("openApp", 1)});
        });
    }

    static NotificationChannel channelOf(Value written) {
        written.set("groupId", written["channelGroupId"]).set("groupName", written["channelGroupName"]);
        return NotificationChannel::createWithObject(written);
    }
    Value channelsBut(const std::string& id) {
        return without(kept()["channels"], [&](const Value& channel) { return channel["channelId"] == id; });
    }
    void addChannel(const NotificationChannel& channel) {
        keep("channels", channelsBut(channel.id)
                             .add(Value::object({{"channelId", channel.id},
                                                 {"channelName", channel.name},
                                                 {"channelDescription", channel.description},
                                                 {"groupId", channel.groupId},
                                                 {"groupName", channel.groupName}})));
    }

    // ---- permissions ----

    void askFor(std::vector<std::string> permissions, std::function<void(bool allowed)> answered) {
        const bool toNotify = permissions == std::vector{std::string(NOTIFICATIONS)};
        Question sheet{.kind = "permission",
                       .title = text(toNotify ? "phone_may_notify" : "phone_may_use"),
                       .choices = {"allow", "deny"}};
        if (toNotify)
            sheet.text = text("phone_may_notify_body");
        else
            for (const std::string& permission : permissions) sheet.rows.push_back({permission});
        ask(std::move(sheet), [this, permissions, answered](const Answer& answer) {
            Value all = kept()["permissions"];
            for (const std::string& permission : permissions) all.set(permission, answer.choice == "allow");
            keep("permissions", all);
            answered(answer.choice == "allow");
        });
    }

    void askToNotify() {
        const auto settle = [this](bool allowed) {
            keep("registered", allowed);
            if (PlatformUtil::isiOS())
                return tell("onRegisterNotifications", {allowed ? "ON_SUCCESS" : "ON_DENIED"});
            const auto status =
                allowed ? NotificationsPermissionStatus::ALLOWED : NotificationsPermissionStatus::DENIED;
            tell("onEventReceived",
                 {rt::toJson(
                     Value::object({{"Event", VantorMobile::ANDROID_ON_NOTIF_PERM_REQUEST_FINALIZED_EVENT},
                                    {"Data", rt::toJson(Value().set("status", int(status)))}}))});
        };
        if (kept()["permissions"][NOTIFICATIONS] == true) return settle(true);
        askFor({std::string(NOTIFICATIONS)}, settle);
    }

    void requestPermissions(const Value& names) {
        askFor(rt::readRecord<std::vector<std::string>>(names), [this](bool allowed) {
            answerCallback(VantorMobile::REQUEST_CALLBACK, Value().set("response", allowed));
        });
    }

    // ---- dialogs ----

    void answerCallback(int id, const Value& data) {
        tell("onCallbackReceived",
             {rt::toJson(Value::object({{"CallbackId", id}, {"Data", rt::toJson(data)}}))});
    }

    // The response is the button's position, from 0.
    void showDialog(Arguments given) {
        std::vector<std::string> labels;
        for (const std::size_t place : {2, 3, 4})
            if (given[place].toBool()) labels.push_back(given.text(place));
        if (labels.empty()) labels = {"close"};
        ask({.kind = "dialog", .title = given.text(0), .text = given.text(1), .choices = labels},
            [this, labels](const Answer& answer) {
                answerCallback(
                    VantorMobile::DIALOG_CALLBACK,
                    Value().set("response", std::ranges::find(labels, answer.choice) - labels.begin()));
            });
    }

    void share(Arguments given) {
        const std::string shared = given.text(1) + (given[2].toBool() ? " " + given.text(2) : "");
        ask({.kind = "share",
             .title = text("phone_share"),
             .rows = {{given.text(0), shared}},
             .choices = {"copy", "cancel"}},
            [this, shared](const Answer& answer) {
                const bool copies = answer.choice == "copy";
                if (copies) rt::runtime().setClipboard(shared);
                answerCallback(
                    VantorMobile::SHARE_CALLBACK,
                    Value::object({{"activity", copies ? "clipboard" : ""}, {"result", int(copies)}}));
            });
    }

    // ---- permission to track, which only iOS asks for ----

    static Value attribution() { return Value::object({{"code", PlatformUtil::isiOS() ? 0 : -1}}); }
    int trackingStatus() { return PlatformUtil::isiOS() ? kept()["tracking"].toInt() : NATIVE_UNSUPPORTED; }

    void askToTrack(Retained callback) {
        if (trackingStatus() != int(TrackingStatus::NOT_DETERMINED))
            return callBack(callback, {trackingStatus()});
        ask({.kind = "tracking",
             .title = text("phone_may_track"),
             .text = text("phone_may_track_body"),
             .choices = {"allow", "deny"}},
            [this, callback](const Answer& answer) {
                keep("tracking",
                     int(answer.choice == "allow" ? TrackingStatus::AUTHORIZED : TrackingStatus::DENIED));
                callBack(callback, {trackingStatus()});
            });
    }

    Value _pasteboards;
};

const Extensions::Entry<PretendDevice> ENTRY{"com.vantor.mobile", "device", Form::Bridge, PHONES};

}  // namespace
}  // namespace game
