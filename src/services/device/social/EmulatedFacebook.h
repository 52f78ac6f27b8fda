#pragma once
#include "runtime/display/Geometry.h"
#include "services/device/social/Facebook.h"

namespace game {

// The network's client for web pages. A callback is never called before the function returns, and gets either
// a result or an error. The result of `init` and `login` is a session, {accessToken, expireDate}.
class SocialWebClient : public rt::Object {
public:
    using Text = std::string_view;
    using Callback = std::function<void(const rt::Value& result, const rt::Value& error)>;

    static rt::Ref<SocialWebClient> open();  // defined in phone/

    virtual void init(Text applicationId, Callback) = 0;
    virtual void login(rt::Rect webView, Callback) = 0;
    virtual void logout(Callback) = 0;
    virtual void api(Text path, const rt::Value& params, Text method, Callback) = 0;
};

class EmulatedFacebook : public Facebook {
public:
    void init(Text applicationId, const rt::Stage&) override;
    std::string applicationId() const override;
    std::optional<NEXInfo> getNEXInfo() override {
        return NEXInfo{std::string(EXTENSION_ID), "Emulator", "Emulator"};
    }
    const GamingServices& gamingServices() const override { return _gamingServices; }

    void logout() override;
    void refreshCurrentAccessToken(std::function<void()> callback) override;
    bool isSessionValid() const override;
    bool limitedLogin() const override { return false; }
    std::string userId() const override { return "userId"; }
    std::string userName() const override { return "userName"; }
    Permissions permissions() const override { return {"public_profile", "email", "user_friends"}; }
    Permissions declinedPermissions() const override { return {}; }
    std::string accessToken() const override { return _session["accessToken"].toString(); }
    std::optional<rt::Milliseconds> expirationDate() const override;

    void logEvent(Text, double, const rt::Value&) override {}
    void setUseNativePopups(bool) override {}
    std::string graphApiVersion() const override { return "emulated"; }
    void setGraphApiVersion(Text) override {}
    bool isAdvertiserTrackingEnabled() const override { return true; }
    void setAdvertiserTrackingEnabled(bool) override {}

private:
    void build() override;
    void login(const LoginRequest&) override;
    void showDialog(const rt::Value& params, SocialCallback) override;
    void graph(Text path, SocialCallback, const rt::Value& params, Text method) override;

    const rt::Ref<SocialWebClient> _client = SocialWebClient::open();
    const GamingServices _gamingServices{nullptr};
    std::optional<std::string> _applicationId;
    const rt::Stage* _stage = nullptr;
    rt::Value _session;
};

}  // namespace game
