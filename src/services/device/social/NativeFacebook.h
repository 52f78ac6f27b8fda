#pragma once
#include "services/device/social/Facebook.h"

namespace game {

// Returns the parameters in a URL's query and fragment. "ids[0]=u" sets the first element of a list "ids".
rt::Value responseFromUrl(std::string_view url);

class FacebookLib : public NativeLibrary {
public:
    static constexpr rt::Message<> SDK_READY{"onFBInitialized"};
    static constexpr rt::Message<std::string> SESSION{"SESSION"};  // its data: "LOGIN", "LOGOUT", ...

    FacebookLib() : NativeLibrary(Facebook::EXTENSION_ID, "FacebookLib") {}

private:
    Methods nativeMethods() override;
    void context_statusEventHandler(const StatusEvent&) override;
};

// If a native call fails, it throws a NativeError.
class NativeFacebook : public Facebook {
public:
    static rt::Ref<FacebookLib> openBridge();  // throws without the extension
    explicit NativeFacebook(rt::Ref<FacebookLib> bridge) : _bridge(std::move(bridge)) {}

    void init(Text applicationId, const rt::Stage&) override;
    std::string applicationId() const override { return call("applicationId").toString(); }
    std::optional<NEXInfo> getNEXInfo() override { return _bridge->getNEXInfo(); }
    const GamingServices& gamingServices() const override { return _gamingServices; }

    void logout() override { call("logout"); }
    void refreshCurrentAccessToken(std::function<void()> callback) override;
    bool isSessionValid() const override { return call("isSessionValid").toBool(); }
    bool limitedLogin() const override { return call("limitedLogin").toBool(); }
    std::string userId() const override { return call("userId").toString(); }
    std::string userName() const override { return call("userName").toString(); }
    Permissions permissions() const override { return listed("permissions"); }
    Permissions declinedPermissions() const override { return listed("declinedPermissions"); }
    std::string accessToken() const override { return call("accessToken").toString(); }
    std::optional<rt::Milliseconds> expirationDate() const override;

    void logEvent(Text name, double valueToSum, const rt::Value& params) override {
        call("logEvent", {name, valueToSum, params});
    }
    void setUseNativePopups(bool on) override { call("useNativePopups", {on}); }
    std::string graphApiVersion() const override { return call("getGraphApiVersion").toString(); }
    void setGraphApiVersion(Text version) override { call("setGraphApiVersion", {version}); }
    bool isAdvertiserTrackingEnabled() const override { return call("isAdvertiserTrackingEnabled").toBool(); }
    void setAdvertiserTrackingEnabled(bool on) override { call("setAdvertiserTrackingEnabled", {on}); }

private:
    void build() override;
    void login(const LoginRequest&) override;
    void showDialog(const rt::Value& params, SocialCallback) override;
    void graph(Text path, SocialCallback, const rt::Value& params, Text method) override;

    rt::Value call(Text function, const NativeArguments& given = {}) const {
        return _bridge->call(function, given).value;
    }
    Permissions listed(Text function) const;
    void checkReadiness();
    void loginNatively(const LoginRequest&);
    void onLoginAnswer(const rt::Value&);
    void failLogin(const rt::Value& error);

    const rt::Ref<FacebookLib> _bridge;
    const GamingServices _gamingServices{_bridge.get()};
    bool _fbInitialized = false, _nexInitialized = false, _performingLogin = false;
    rt::Scope _watchingActivation{*this};
};

}  // namespace game
