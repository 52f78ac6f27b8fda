#include "services/device/mobile/VantorMobile.h"

#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "services/device/bridge/TryNative.h"

namespace game {
namespace {

using Permission = NotificationsPermissionStatus;

constexpr double SCREEN_DPI = 96, SMALLEST_TABLET = 6;
constexpr int NATIVE_UNSUPPORTED = -2;
constexpr std::string_view NO_ADVERTISING_ID = "00000000-0000-0000-0000-000000000000";

TrackingStatus trackingStatusOf(int code) {
    return code == NATIVE_UNSUPPORTED ? TrackingStatus::UNSUPPORTED : TrackingStatus(code);
}

// Returns an empty value if the call fails, so that the game can still start and show its screens.
rt::Value recordOrNothing(const NativeLibrary& device, std::string_view function) {
    rt::Value record;
    tryNative([&] { record = device.call(function).value; });
    return record;
}

}  // namespace

rt::Handle VantorMobile::listenForLinks(rt::Scope& listeners,
                                        std::function<void(const std::string&)> listener) {
    const rt::Handle handle = listeners.on(*this, EVENT_OPEN_URL, listener);
    for (const std::string& url : std::exchange(_unheardLinks, {})) listener(url);
    return handle;
}

// ---- device and system ----

DeviceInfo VantorMobile::deviceInfo() const {
    return rt::readRecord<DeviceInfo>(recordOrNothing(*this, "getDeviceInfo"));
}

SystemInformation VantorMobile::systemInformation() const {
    return rt::readRecord<SystemInformation>(recordOrNothing(*this, "getSystemInformation"));
}

std::optional<SafeAreaInset> VantorMobile::safeAreaInset() const {
    return rt::readRecord<std::optional<SafeAreaInset>>(recordOrNothing(*this, "getSafeAreaInset"));
}

double VantorMobile::screenSize() const {
    if (contextAvailable()) return call("screenSize").value.toDouble();
    return _stage ? std::hypot(_stage->stageWidth(), _stage->stageHeight()) / SCREEN_DPI : 0;
}

bool VantorMobile::isTablet() const {
    return contextAvailable() ? ask("isTablet") : screenSize() >= SMALLEST_TABLET;
}

void VantorMobile::writeBytes(Text data, Text path) {
    std::string failure = call("writeBytes", {data, path}).value.toString();
    if (!contextAvailable())
        if (const std::error_code error = rt::runtime().storage().write(path, data))
            failure = error.message();
    if (!failure.empty())
        throw std::runtime_error("Failed to write data at " + std::string(path) + " , e: " + failure);
}

// ---- notifications ----

std::vector<rt::Value> VantorMobile::scheduledLocalNotifications() const {
    return rt::readRecord<std::vector<rt::Value>>(call("scheduledLocalNotifications").value);
}

void VantorMobile::setScheduledLocalNotifications(const std::vector<rt::Value>& notifications) {
    call("setScheduledLocalNotifications", {rt::writeRecord(notifications)});
}

void VantorMobile::createDefaultNotificationChannel(Text name, Text description) {
    call("createDefaultNotificationChannel", {name, description});
}

void VantorMobile::createNotificationChannel(const NotificationChannel& channel) {
    call("createNotificationChannel", {channel.toJson()});
}

void VantorMobile::deleteNotificationChannel(Text channelId) {
    if (!channelId.empty()) call("deleteNotificationChannel", {channelId});
}

std::vector<NotificationChannel> VantorMobile::getNotificationChannels() const {
    const rt::Value records = rt::parseJson(call("getNotificationChannels").value.toString("[]"));
    std::vector<NotificationChannel> channels;
    for (const rt::Value& record : records.elements())
        channels.push_back(NotificationChannel::createWithObject(record));
    return channels;
}

void VantorMobile::registerForNotifications(const rt::Value& config) {
    if (!contextAvailable()) return;
    _pendingPermissionAnswer = [this](Permission status, const std::string&) {
        send(status == Permission::ALLOWED ? RegisterNotificationsEvent::ON_SUCCESS
                                           : RegisterNotificationsEvent::ON_DENIED);
    };
    call("registerForNotifications", {config});
}

void VantorMobile::requestNotificationsPermission(PermissionAnswer answer) {
    if (!contextAvailable()) return;
    _pendingPermissionAnswer = std::move(answer);
    call("requestNotificationsPermission");
}

// The saved status may be out of date, so it only tells whether the player has ever replied.
Permission VantorMobile::notificationsPermissionStatus() const {
    const auto kept = rt::runtime().storage().read(NOTIFICATIONS_PERMISSION_STATUS_FILE_PATH);
    if (!kept || rt::Value(*kept).toInt() == 0) return Permission::NOT_DETERMINED;
    if (ask("notificationsAllowed")) return Permission::ALLOWED;
    return shouldShowRequestPermissionRationale(RuntimePermissions::POST_NOTIFICATION)
               ? Permission::DENIED
               : Permission::BLOCKED_FOR_APP;
}

// ---- popups, sharing and permissions ----

void VantorMobile::showNativePopup(Text title, Text message, const std::vector<std::string>& buttons,
                                   Response callback) {
    _popupCallback = std::move(callback);
    const rt::Value labels = rt::writeRecord(buttons);
    call("showNativePopup", {title, message, labels[0], labels[1], labels[2]});
}

void VantorMobile::blacklistSharingApps(const std::vector<std::string>& names) {
    call("blacklistSharingApps", {rt::writeRecord(names)});
}

void VantorMobile::share(Text subject, Text text, Text url, const rt::Value& images) {
    call("share", {subject, text, url, images});
}

void VantorMobile::requestPlatformPermissions(const std::vector<std::string>& permissions,
                                              Response callback) {
    _permissionCallback = std::move(callback);
    call("requestPlatformPermissions", {rt::writeRecord(permissions)});
}

bool VantorMobile::shouldShowRequestPermissionRationale(Text permission) const {
    return ask("shouldShowRequestPermissionRationale", {permission});
}

// ---- attribution ----

std::optional<AdNetworkEvent> VantorMobile::registerAppForAdNetworkAttribution() {
    const rt::Value answer = call("registerAppForAdNetworkAttribution").value;
    return answer.isNothing() ? std::nullopt : std::optional(RegisterForAttributionEvent(answer));
}

std::optional<AdNetworkEvent> VantorMobile::registerAdNetworkPurchase() {
    const rt::Value answer = call("registerAdNetworkPurchase").value;
    return answer.isNothing() ? std::nullopt : std::optional(UpdateConversionScoreEvent(answer));
}

void VantorMobile::showAdNetworkTrackingConsentDialog(ConsentAnswer callback) {
    auto answered = [this, callback = std::move(callback)](const NativeArguments& given) {
        const TrackingStatus status = trackingStatusOf(given[0].toInt());
        if (given[0] == NATIVE_UNSUPPORTED) return callback(status, std::nullopt);
        callback(status, AdNetworkATTEvent(status, deviceInfo().advertisingIdentifier));
    };
    call("showAdNetworkTrackingConsentDialog", {rt::make<NativeCallback>(std::move(answered))});
}

TrackingStatus VantorMobile::AdNetworkAuthTrackingStatus() const {
    if (!contextAvailable()) return TrackingStatus::UNSUPPORTED;
    return trackingStatusOf(call("getAdNetworkAuthTrackingStatus").value.toInt());
}

bool VantorMobile::isTrackingAuthorized() const {
    const std::string id = deviceInfo().advertisingIdentifier;
    return !id.empty() && id != NO_ADVERTISING_ID;
}

// ---- events of the extension ----

VantorMobile::Methods VantorMobile::nativeMethods() {
    using Given = const NativeArguments&;
    return {{"onNotification", told([this](Given given) { onNotification(given.text(0), given[1]); })},
            {"onOpenURL", told([this](Given given) { onOpenURL(given.text(0)); })},
            {"onRegisterNotifications", told([this](Given given) { sendText(given.text(0)); })},
            {"onShareFinished", told([this](Given given) {
                 send(NativeShareCompletedEvent::ON_FINISHED, {given.text(0), given[1].toInt()});
             })},
            {"onEventReceived", told([this](Given given) { onEventReceived(rt::parseJson(given.text(0))); })},
            {"onCallbackReceived",
             told([this](Given given) { onCallbackReceived(rt::parseJson(given.text(0))); })}};
}

void VantorMobile::context_statusEventHandler(const StatusEvent& status) {
    if (status.level == "DEVICE_INFO_READY") send(EVENT_DEVICE_INFO_READY);
    if (status.level == "LOW_MEMORY_WARNING") send(EVENT_LOW_MEMORY_WARNING);
    if (status.level == "CONNECTIVITY_CHANGED")
        onNotification(status.level, rt::Value::object({{"connectionType", status.code}}));
}

void VantorMobile::onNotification(Text type, rt::Value notification) {
    if (notification.isText()) notification = rt::parseJson(notification.toString());
    if (notification["openApp"].toBool()) _openingNotifications.push_back(notification.set("openApp", true));
    sendText(type, notification);
}

void VantorMobile::onOpenURL(const std::string& url) {
    if (hasListener(EVENT_OPEN_URL.name))
        send(EVENT_OPEN_URL, url);
    else
        _unheardLinks.push_back(url);
}

void VantorMobile::onEventReceived(const rt::Value& record) {
    if (record["event"] == IOS_ON_REGISTERED_FOR_REMOTE_NOTIFS_EVENT)
        send(RegisterNotificationsEvent::ON_SUCCESS);
    else if (record["Event"] == ANDROID_ON_NOTIF_PERM_REQUEST_FINALIZED_EVENT)
        onPermissionSettled(Permission(rt::parseJson(record["Data"].text())["status"].toInt()));
    else if (record["event"] == DISPLAY_CUTOUT_CHANGED_EVENT.name.text())
        send(DISPLAY_CUTOUT_CHANGED_EVENT);
}

// The phone also reports DENIED if the player closed its question without a reply, or has refused for good.
// In both cases it wants no rationale, which is an explanation before the game asks again. If no earlier
// reply was saved, it is the first case.
void VantorMobile::onPermissionSettled(Permission status) {
    if (status == Permission::DENIED &&
        !shouldShowRequestPermissionRationale(RuntimePermissions::POST_NOTIFICATION))
        status = notificationsPermissionStatus() == Permission::NOT_DETERMINED ? Permission::NOT_DETERMINED
                                                                               : Permission::BLOCKED_FOR_APP;
    writeBytes(std::to_string(int(status)), NOTIFICATIONS_PERMISSION_STATUS_FILE_PATH);
    if (const PermissionAnswer answer = std::exchange(_pendingPermissionAnswer, nullptr))
        answer(status, deviceInfo().deviceToken);
}

void VantorMobile::onCallbackReceived(const rt::Value& record) {
    const int id = record["CallbackId"].toInt();
    try {
        const rt::Value data = rt::parseJson(record["Data"].text());
        if (id == SHARE_CALLBACK)
            send(NativeShareCompletedEvent::ON_FINISHED,
                 {data["activity"].toString(), data["result"].toInt()});
        if (id != DIALOG_CALLBACK && id != REQUEST_CALLBACK) return;
        const Response callback =
            std::exchange(id == DIALOG_CALLBACK ? _popupCallback : _permissionCallback, nullptr);
        if (!callback) throw std::runtime_error("Nobody waits for callback " + std::to_string(id));
        callback(data["response"]);
    } catch (const std::runtime_error& error) {
        log(error.what());
    }
}

}  // namespace game
