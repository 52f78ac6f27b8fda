// STAND-IN
#pragma once
#include "runtime/core/EventDispatcher.h"

namespace game {

// A social network of one: signing in asks a question and remembers the answer on this device.
class SocialInterface : public rt::Object {
public:
    static constexpr rt::Name NAME = "SocialInterface";

    void init() {}
    void refresh() {}
    bool isFacebookConnected() const { return !socialId().empty(); }
    bool isSocialConnected() const { return isFacebookConnected(); }
    std::string socialId() const;
    bool isInstalled(std::string_view /*friendId*/) const { return false; }  // has the game
};

class FacebookManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "FacebookManager";
    static constexpr rt::Message<> SOCIAL_LOGIN{"socialLogin"}, SOCIAL_READY{"socialReady"};
    static constexpr rt::Message<> SOCIAL_LOGIN_FAILED{"socialLoginFailed"};
    static constexpr rt::Message<> SOCIAL_LOGIN_CANCELED{"socialLoginCanceled"};

    enum class Outcome { None, SocialReady, SocialLoginFailed, SocialLoginCanceled, SocialLogout };
    struct Login {
        std::string_view source;
        bool incentive = false;
        bool quiet = false;
        bool hideExitButton = false;
    };
    void loginWithCallback(const Login&, rt::Function<void(Outcome)>);
    void logoutWithCallback(rt::Function<void(Outcome)>);
    void logoutWithoutPopup() {
        logoutWithCallback([](Outcome) {});
    }
    bool connected() const;
    bool hasPermissionGranted(std::string_view) const { return !friendsListDenied; }
    void requestReadPermissionQuietly(std::string_view) { friendsListDenied = false; }
    void setAdvertiserTrackingEnabled(bool) {}

    bool friendsListDenied = false;  // for a test

private:
    static constexpr double SECONDS_TO_FIND_FRIENDS = 1.5;
};

class SIWAManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "SIWAManager";

    bool appleAuthIsAvailable() const { return available; }
    bool isAppleConnected() const { return connected; }

    bool available = false, connected = false;  // for a test
};

}  // namespace game
