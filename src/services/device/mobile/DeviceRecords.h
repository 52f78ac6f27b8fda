// The data that the device services and the game exchange.
#pragma once
#include "data/Record.h"
#include "runtime/core/Message.h"

namespace game {

// The result of VantorMobile::deviceInfo(). All members are empty if VantorMobile's native extension is
// missing, or if the native call fails.
struct DeviceInfo {
    std::string deviceToken;  // for push notifications
    std::string deviceId, judi, androidId, identifierForVendor;
    std::string advertisingIdentifier, idfa;
    bool idfaIsEnabled = false;
    std::string deviceModel, deviceFamily, os, osVersion, systemVersion, abi;
    std::string imei, ipAddress, macAddress, connectionType;

    static const rt::FieldList& fields();
};

struct SystemInformation {
    std::int64_t deviceMemoryRam = 0;  // bytes

    static const rt::FieldList& fields();
};

struct SafeAreaInset {
    int top = 0, bottom = 0, left = 0, right = 0;

    static const rt::FieldList& fields();
};

// The data of these events is the notification's record, or {connectionType} if the connectivity changed.
namespace NotificationEvent {
constexpr rt::Message<rt::Value> LOCAL_NOTIFICATION{"LOCAL_NOTIFICATION"};
constexpr rt::Message<rt::Value> REMOTE_NOTIFICATION{"REMOTE_NOTIFICATION"};
constexpr rt::Message<rt::Value> CONNECTIVITY_CHANGED{"CONNECTIVITY_CHANGED"};
}  // namespace NotificationEvent

namespace RegisterNotificationsEvent {
constexpr rt::Message<> ON_SUCCESS{"ON_SUCCESS"}, ON_DENIED{"ON_DENIED"}, ON_FAILED{"ON_FAILED"};
}

struct NativeShareCompletedEvent {
    static constexpr rt::Message<NativeShareCompletedEvent> ON_FINISHED{"ON_NATIVE_SHARE_FINISHED"};
    static constexpr int RESULT_COMPLETED = 1, RESULT_NOT_COMPLETED = 0, RESULT_UNKNOWN = -1;

    std::string activityType;
    int shareStatus = RESULT_UNKNOWN;
};

enum class TrackingStatus { UNSUPPORTED = -1, NOT_DETERMINED, RESTRICTED, DENIED, AUTHORIZED };
enum class NotificationsPermissionStatus { NOT_DETERMINED, DENIED, ALLOWED, BLOCKED_FOR_APP };
enum class JudiStatus { FETCHED_FROM_CACHE, GENERATED };
enum class DisplayCutoutMode { DEFAULT, SHORT_EDGES, NEVER };
DisplayCutoutMode displayCutoutModeOf(int value);  // throws a LoadError for an unknown value

namespace RuntimePermissions {
constexpr std::string_view READ_CALENDAR = "read_calendar", WRITE_CALENDAR = "write_calendar",
                           CAMERA = "camera";
constexpr std::string_view READ_CONTACTS = "read_contacts", WRITE_CONTACTS = "write_contacts";
constexpr std::string_view GET_ACCOUNTS = "get_accounts", RECORD_AUDIO = "record_audio";
constexpr std::string_view ACCESS_FINE_LOCATION = "access_fine_location";
constexpr std::string_view ACCESS_COARSE_LOCATION = "access_coarse_location";
constexpr std::string_view READ_PHONE_STATE = "read_phone_state", CALL_PHONE = "call_phone";
constexpr std::string_view READ_CALL_LOG = "read_call_log", WRITE_CALL_LOG = "write_call_log";
constexpr std::string_view ADD_VOICEMAIL = "add_voicemail", USE_SIP = "use_sip";
constexpr std::string_view PROCESS_OUTGOING_CALLS = "process_outgoing_calls", BODY_SENSORS = "body_sensors";
constexpr std::string_view SEND_SMS = "send_sms", RECEIVE_SMS = "receive_sms", READ_SMS = "read_sms";
constexpr std::string_view RECEIVE_WAP_PUSH = "receive_wap_push", RECEIVE_MMS = "receive_mms";
constexpr std::string_view READ_EXTERNAL_STORAGE = "read_external_storage";
constexpr std::string_view WRITE_EXTERNAL_STORAGE = "write_external_storage";
constexpr std::string_view POST_NOTIFICATION = "post_notification";
}  // namespace RuntimePermissions

namespace NativeShareBlacklist {
constexpr std::string_view FACEBOOK = "facebook", TWITTER = "twitter", SINA_WEIBO = "sina_weibo";
constexpr std::string_view TENCENT_WEIBO = "tencent_weibo", FLICKR = "flickr", VIMEO = "vimeo";
constexpr std::string_view MESSAGING = "messaging", EMAIL = "email", BLUETOOTH = "bluetooth", PRINT = "print";
constexpr std::string_view COPY_TO_CLIPBOARD = "clipboard", SAVE_TO_CAMERA_ROLL = "camera";
constexpr std::string_view ASSIGN_TO_CONTACT = "contact";
}  // namespace NativeShareBlacklist

struct NotificationChannel {
    std::string id, name, description, groupId, groupName;

    static NotificationChannel createWithObject(const rt::Value&);  // throws a LoadError without id or name
    std::string toJson() const;
};

// A record for the analytics, not a dispatched event.
struct AdNetworkEvent {
    std::string id;
    rt::Value analyticsParams;  // absent if the phone does not support the native call
    std::string logInfo, logError;

    static const rt::FieldList& fields();
};

AdNetworkEvent AdNetworkATTEvent(TrackingStatus, std::string_view advertisingIdentifier);
AdNetworkEvent AdNetworkSKEvent(std::string_view calledMethod, const rt::Value& answer);
AdNetworkEvent RegisterForAttributionEvent(const rt::Value& answer);
AdNetworkEvent UpdateConversionScoreEvent(const rt::Value& answer);

}  // namespace game
