#pragma once
#include "services/device/bridge/NativeLibrary.h"
#include "services/device/helpdesk/HelpWindows.h"

namespace game {

namespace HelpshiftEvent {
constexpr rt::Message<> SESSION_STARTED{"com.tollgarth.helpshift.evt.ss"};
constexpr rt::Message<> SESSION_FINISHED{"com.tollgarth.helpshift.evt.sf"};
constexpr rt::Message<> CONVERSATION_STARTED{"com.tollgarth.helpshift.evt.cs"};
constexpr rt::Message<> CONVERSATION_FINISHED{"com.tollgarth.helpshift.evt.cf"};
constexpr rt::Message<std::string> UserRepliedConversationWithMessageEvent{
    "com.tollgarth.helpshift.evt.urcwm"};
}  // namespace HelpshiftEvent

namespace help {

struct SDKConfig {
    bool enableFullPrivacy = false, presentFullScreenOniPad = false, showConversationInfoScreen = false;

    rt::Value toObj() const;
};

struct InitConfig {
    bool enableLogging = false, enableInboxPolling = false;
    bool enableInAppNotifications = false, enableDefaultFallbackLanguage = false;
};

class HelpDeskUser {
public:
    // An id or an email is required.
    explicit HelpDeskUser(std::string id, std::string email = {}, std::string name = {});
    rt::Value toObj() const { return rt::Value::object({{"id", _id}, {"name", _name}, {"email", _email}}); }

private:
    std::string _id, _email, _name;
};

}  // namespace help

// The help desk: `Singleton::service<Helpshift>()`. Call `initSDK` before the functions below it, otherwise
// they throw a runtime_error. `initSDK` itself throws one if there is no extension.
class Helpshift : public NativeLibrary {
public:
    static constexpr rt::Name NAME = "Helpshift";
    using Text = std::string_view;

    Helpshift() : NativeLibrary("com.tollgarth.helpshift", "HelpshiftLib") {}

    bool isAvailable() const { return _available; }
    bool initialized() const { return _initialized; }
    void initSDK();

    void editSDKConfig(const std::function<void(help::SDKConfig&)>& editCallback);
    void show(const help::HelpWindow&);
    void requestUnreadMessages(std::function<void(int count)> onResponse);
    void requestActiveConversationCheck(std::function<void(bool active)> onResponse);
    void loginUser(const help::HelpDeskUser& user) { callSDK("loginUser", {user.toObj()}); }
    void logoutUser() { callSDK("logoutUser"); }
    void addLog(Text log) { callSDK("addLog", {log}); }
    void leaveBreadcrumb(Text breadcrumb) { callSDK("leaveBreadcrumb", {breadcrumb}); }
    void clearBreadcrumbs() { callSDK("clearBreadcrumbs"); }
    void registerDeviceToken(Text token) { callSDK("registerDeviceToken", {token}); }

private:
    void build() override;
    Methods nativeMethods() override;
    void requireSDK() const;
    void callSDK(Text function, const NativeArguments& = {});

    bool _available = false, _initialized = false;
    help::SDKConfig _config;
};

}  // namespace game
