#pragma once
#include "services/device/bridge/NativeLibrary.h"
#include "services/device/mobile/DeviceRecords.h"

namespace rt {
class Stage;
}

namespace game {

// The device services. Without the extension, as on the desktop and the web, most functions do nothing and
// return an empty value. If a native call fails, it throws a NativeError; only `deviceInfo`,
// `systemInformation` and `safeAreaInset` then return an empty value. Wrap callbacks in `guarded`.
class VantorMobile : public NativeLibrary {
public:
    using Text = std::string_view;
    static constexpr rt::Message<std::string> EVENT_OPEN_URL{"openURL"};
    static constexpr rt::Message<> EVENT_DEVICE_INFO_READY{"deviceInfoReady"};
    static constexpr rt::Message<> EVENT_LOW_MEMORY_WARNING{"lowMemoryWarning"};
    static constexpr rt::Message<> DISPLAY_CUTOUT_CHANGED_EVENT{"com.tollgarth.vkta.view.dcchange"};
    static constexpr Text CONNECTION_TYPE_NONE = "none", CONNECTION_TYPE_WIFI = "wi-fi",
                          CONNECTION_TYPE_CELLULAR = "cellular";
    static constexpr Text IOS_ON_REGISTERED_FOR_REMOTE_NOTIFS_EVENT = "REGISTERED";
    static constexpr Text ANDROID_ON_NOTIF_PERM_REQUEST_FINALIZED_EVENT = "PERMISSION_REQ_FINALIZED";
    static constexpr Text NOTIFICATIONS_PERMISSION_STATUS_FILE_PATH = "com.vantor.vantormobile.notif.perm";
    static constexpr int NOTIFICATION_CONTEXT_DEFAULT = 0, NOTIFICATION_CONTEXT_MINIMAL = 1;
    static constexpr int NOTIFICATION_MODE_BACKGROUND = 0, NOTIFICATION_MODE_FOREGROUND = 1;
    static constexpr int SHARE_CALLBACK = 57, REQUEST_CALLBACK = 58, DIALOG_CALLBACK = 59;

    VantorMobile() : NativeLibrary("com.vantor.mobile", "VantorMobile") {}
    void init(const rt::Stage* stage = nullptr) { _stage = stage; }

    // Links that arrived earlier are passed to the first listener at once, but not to later listeners.
    rt::Handle listenForLinks(rt::Scope&, std::function<void(const std::string& url)>);

    // ---- device and system ----
    DeviceInfo deviceInfo() const;
    SystemInformation systemInformation() const;
    std::optional<SafeAreaInset> safeAreaInset() const;
    double screenSize() const;  // inches
    bool isTablet() const;
    bool isPlayingExternalMusic() const { return ask("isPlayingExternalMusic"); }
    bool appInstalled(Text scheme) const { return ask("appInstalled", {scheme}); }
    void vibrate() { call("vibrate"); }
    void startImmersiveMode() { call("startImmersiveMode"); }
    void setDisplayCutoutMode(DisplayCutoutMode mode) { call("setDisplayCutoutMode", {int(mode)}); }
    void setNEXDebug(bool on) { call("setNEXDebug", {on}); }
    void log(Text message) { call("nativeLog", {message}); }
    void writeBytes(Text data, Text path);  // in the player's folder; throws a runtime_error

    // ---- notifications: {fireDate, alertBody, ...} ----
    void scheduleLocalNotification(const rt::Value& n) { call("scheduleLocalNotification", {n}); }
    void presentLocalNotificationNow(const rt::Value& n) { call("presentLocalNotificationNow", {n}); }
    void cancelLocalNotification(const rt::Value& n) { call("cancelLocalNotification", {n}); }
    void cancelAllLocalNotifications() { call("cancelAllLocalNotifications"); }
    std::vector<rt::Value> scheduledLocalNotifications() const;
    void setScheduledLocalNotifications(const std::vector<rt::Value>&);
    const std::vector<rt::Value>& openingNotifications() const { return _openingNotifications; }

    void createDefaultNotificationChannel(Text name, Text description);
    void createNotificationChannel(const NotificationChannel&);
    void deleteNotificationChannel(Text channelId);
    std::vector<NotificationChannel> getNotificationChannels() const;

    int applicationIconBadgeNumber() const { return call("applicationIconBadgeNumber").value.toInt(); }
    void setApplicationIconBadgeNumber(int number) { call("setApplicationIconBadgeNumber", {number}); }
    void clearBadgeCount() { call("clearBadgeCount"); }

    using PermissionAnswer = rt::Function<void(NotificationsPermissionStatus, const std::string& pushToken)>;
    void registerForNotifications(const rt::Value& config = {});  // a RegisterNotificationsEvent follows
    void unregisterRemoteNotifications() { call("unregisterRemoteNotifications"); }
    void requestNotificationsPermission(PermissionAnswer);
    NotificationsPermissionStatus notificationsPermissionStatus() const;

    // ---- popups, sharing, the pasteboard and permissions ----
    using Response = rt::Function<void(const rt::Value&)>;
    void showNativePopup(Text title, Text message, const std::vector<std::string>& buttons, Response);
    void dismissNativePopup() { call("dismissNativePopup"); }
    void launchSettingsApp() { call("launchSettingsApp"); }
    void setPasteboardValue(Text name, const rt::Value& value) { call("setPasteboardValue", {name, value}); }
    rt::Value getPasteboardValue(Text name) const { return call("getPasteboardValue", {name}).value; }
    void blacklistSharingApps(const std::vector<std::string>& names);
    void share(Text subject, Text text, Text url, const rt::Value& images = rt::Value::array());
    void requestPlatformPermissions(const std::vector<std::string>& permissions, Response);
    bool hasPlatformPermission(Text permission) const { return ask("hasPlatformPermission", {permission}); }
    bool shouldShowRequestPermissionRationale(Text permission) const;

    // ---- attribution, and the consent to tracking ----
    using ConsentAnswer = rt::Function<void(TrackingStatus, const std::optional<AdNetworkEvent>&)>;
    std::optional<AdNetworkEvent> registerAppForAdNetworkAttribution();
    std::optional<AdNetworkEvent> registerAdNetworkPurchase();
    void showAdNetworkTrackingConsentDialog(ConsentAnswer);
    TrackingStatus AdNetworkAuthTrackingStatus() const;
    bool isTrackingAuthorized() const;

private:
    Methods nativeMethods() override;
    void context_statusEventHandler(const StatusEvent&) override;
    bool ask(Text function, const NativeArguments& given = {}) const {
        return call(function, given).value.toBool();
    }

    void onNotification(Text type, rt::Value notification);
    void onOpenURL(const std::string& url);
    void onEventReceived(const rt::Value&);
    void onPermissionSettled(NotificationsPermissionStatus);
    void onCallbackReceived(const rt::Value&);

    const rt::Stage* _stage = nullptr;
    Response _popupCallback, _permissionCallback;
    PermissionAnswer _pendingPermissionAnswer;
    std::vector<std::string> _unheardLinks;
    std::vector<rt::Value> _openingNotifications;
};

}  // namespace game
