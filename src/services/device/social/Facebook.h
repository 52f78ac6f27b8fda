// The social network
//
// `Facebook::instance()` is the same object for the whole run: a NativeFacebook, which uses the phone's
// extension, or, without the extension, an EmulatedFacebook, which uses the network's web client. This base
// class checks the parameters, and throws an ArgumentError if they are invalid. After a login or a logout a
// SessionEvent is sent.
#pragma once
#include "runtime/clock/TimeSource.h"
#include "services/device/social/GamingServices.h"

#include <variant>

namespace rt {
class Stage;
}

namespace game {

struct SessionEvent {
    using Type = rt::Message<SessionEvent>;
    static constexpr Type LOGIN{"LOGIN"}, LOGIN_EXTENDED{"LOGIN_EXTENDED"}, LOGIN_CANCELED{"LOGIN_CANCELED"};
    static constexpr Type LOGIN_FAILED{"LOGIN_FAILED"}, LOGIN_LOST{"LOGIN_LOST"}, LOGOUT{"LOGOUT"};

    rt::Value response;  // {error} after some failed logins
};

// A function with up to two parameters, and their number. The result of `guarded` (runtime/core/Scope.h)
// accepts any number of arguments, so convert it to a std::function with the right parameters first.
struct SocialCallback {
    using Value = const rt::Value&;

    SocialCallback() = default;
    SocialCallback(std::invocable auto f) : parameters(0), call([f](Value, Value) { f(); }) {}
    SocialCallback(std::invocable<Value> auto f)
        : parameters(1), call([f](Value first, Value) { f(first); }) {}
    SocialCallback(std::invocable<Value, Value> auto f) : parameters(2), call(f) {}
    explicit operator bool() const { return bool(call); }

    int parameters = 0;
    std::function<void(Value, Value)> call;
};

class Facebook : public rt::EventDispatcher {
public:
    static constexpr std::string_view EXTENSION_ID = "com.ordwin.facebook";
    static constexpr rt::Message<> INITIALIZED{"fbNEXInitialized"};
    static constexpr rt::Message<> ACTIVATED{"fbNEXActivated"};  // in the foreground again, with a new token
    static constexpr int DIALOG_SUCCESS = 0, DIALOG_FAILED = 1, DIALOG_CANCELED = 2;
    static constexpr std::string_view DIALOG_METHOD_GAME_REQUEST = "game_request",
                                      DIALOG_METHOD_FEED = "feed";
    static constexpr int FBSessionDefaultAudienceFriends = 0, FBSessionDefaultAudienceOnlyMe = 1,
                         FBSessionDefaultAudienceEveryone = 2;
    static constexpr int FBOpenGraphActionTypeNone = 0, FBOpenGraphActionTypeSend = 1,
                         FBOpenGraphActionTypeAskFor = 2, FBOpenGraphActionTypeTurn = 3;
    static constexpr int FBOpenGraphActionFilterNone = 0, FBOpenGraphActionFilterAppUsers = 1,
                         FBOpenGraphActionFilterNonUsers = 2;
    static constexpr std::string_view CONNECTION_UNREACHABLE_MSG = "Connection unreachable";

    using Text = std::string_view;
    using Permissions = std::vector<std::string>;
    using ApiArgument = std::variant<rt::Value, SocialCallback>;

    static Facebook& instance();

    virtual void init(Text applicationId, const rt::Stage&) = 0;  // sends INITIALIZED, at once or later
    virtual std::string applicationId() const = 0;
    virtual std::optional<NEXInfo> getNEXInfo() = 0;
    virtual const GamingServices& gamingServices() const = 0;

    // ---- the session; an unknown id, name or token is an empty text ----
    void loginWithReadPermissions(const Permissions& permissions = {}) {
        login({"loginWithReadPermissions", permissions});
    }
    void loginWithPublishPermissions(const Permissions&,
                                     int defaultAudience = FBSessionDefaultAudienceOnlyMe);
    void limitedLoginWithPermissions(Text nonce, const Permissions& = {});
    virtual void logout() = 0;
    virtual void refreshCurrentAccessToken(std::function<void()> callback) = 0;
    virtual bool isSessionValid() const = 0;
    virtual bool limitedLogin() const = 0;
    virtual std::string userId() const = 0;
    virtual std::string userName() const = 0;
    virtual Permissions permissions() const = 0;
    virtual Permissions declinedPermissions() const = 0;
    virtual std::string accessToken() const = 0;
    virtual std::optional<rt::Milliseconds> expirationDate() const = 0;

    // ---- requests ----
    void ui(const rt::Value& params, SocialCallback = {});  // the callback takes (status, result)
    // After the path come a method, a callback that takes (response), and parameters. Each is optional, and
    // their order does not matter.
    void api(Text path, ApiArgument = {}, ApiArgument = {}, ApiArgument = {});
    virtual void logEvent(Text name, double valueToSum = 0, const rt::Value& params = {}) = 0;

    // ---- settings ----
    virtual void setUseNativePopups(bool) = 0;
    virtual std::string graphApiVersion() const = 0;
    virtual void setGraphApiVersion(Text) = 0;
    virtual bool isAdvertiserTrackingEnabled() const = 0;
    virtual void setAdvertiserTrackingEnabled(bool) = 0;

protected:
    struct LoginRequest {
        const char* function;
        Permissions permissions;
        rt::Value detail;  // the audience or the nonce
    };

    virtual void login(const LoginRequest&) = 0;
    virtual void showDialog(const rt::Value& params, SocialCallback) = 0;
    virtual void graph(Text path, SocialCallback, const rt::Value& params, Text method) = 0;
};

}  // namespace game
