// The player's session with the social network
//
// Every connect button calls loginWithCallback. A popup shows, the library asks the player, and then profile
// and friends are fetched. The login has succeeded once the game services have taken the player's id.
// `connected` is true from the start of the login, and becomes false again if it fails or takes too long.
//
// The id is saved, so the player is still connected after a restart, even if the network's own session has
// expired. While the player is connected, each refresh of the social data sends LOGIN and READY again.
#pragma once
#include "features/social/ConnectingPopup.h"
#include "features/social/data/SocialDataManager.h"
#include "features/social/network/ISocialLibrary.h"
#include "features/social/network/SocialEventType.h"

namespace game {

class FacebookManager : public rt::EventDispatcher, public ISocialLibrary {
public:
    static constexpr rt::Name NAME = "FacebookManager";
    static constexpr Text PERMISSION_PUBLIC_PROFILE = "public_profile", PERMISSION_EMAIL = "email";
    static constexpr Text PERMISSION_USER_FRIENDS = "user_friends";
    static constexpr Text PERMISSION_PUBLISH_ACTIONS = "publish_actions";
    static constexpr Text PERMISSION_GRANTED = "granted", PERMISSION_DECLINED = "declined";

    static FacebookManager& instance();
    FacebookManager();

    void init(std::function<void(Started)> = {}) override;

    // ---- connecting and disconnecting ----

    enum class Outcome { None, SocialReady, SocialLoginFailed, SocialLoginCanceled, SocialLogout };
    using Answer = rt::Function<void(Outcome)>;  // called once; with None if nothing was tried
    struct Login {
        std::string_view source;  // the button, for the analytics
        bool quiet = false;       // shows no popup on success
        bool hideExitButton = true;
    };
    void loginWithCallback(const Login&, Answer = {});
    void networkNotAvailablePopup(Answer = {});  // these two popups call back when they are closed
    void facebookNotEnabledPopup(Answer = {});
    void login() override { startLogin(ConnectingPopup::ExitButton::Shown); }  // without checking the network
    void logoutWithCallback(Answer = {});
    void logout() override;
    void logoutWithoutPopup();
    bool showReconnectPopup();  // shown only if the network's session has expired

    bool connected() const;
    bool isLoggedIn() const { return _isLoggedIn; }            // true only while a login runs
    bool hasJustSignedIn() const { return _hasJustSignedIn; }  // from a login until READY is sent
    bool isSessionValid() const override;
    void refresh(SocialRefresh = {});  // does nothing without a valid session

    // ---- permissions ----

    bool hasPermissionGranted(Text permission) const;
    bool seesFriends() const;
    bool readPermissions() const;
    bool publishPermissions() const { return hasPermissionGranted(PERMISSION_PUBLISH_ACTIONS); }
    void checkReadPermissions(Callback success = {}, Callback failure = {});  // asks for missing permissions
    void checkPublishPermissions(Callback success = {}, Callback failure = {});
    void requestNewReadPermissions(const Names&, Callback success = {}, Callback failure = {}) override;
    void requestNewPublishPermissions(const Names&, Callback success = {}, Callback failure = {}) override;
    void askToSeeFriends();  // for a player who has hidden them: explains why, then asks for the permission
    void getPermissions(Callback success, Callback failure = {}) override;

    // ---- calls passed on to the library; without the permission that they need, they fail at once ----

    void getFriends(Callback success, Callback failure = {}) override;
    void publishFeed(rt::Value params, Callback success = {}, Callback failure = {}) override;
    void publishAction(Text action, const rt::Value& params, Callback success = {},
                       Callback failure = {}) override;
    void shareAction(Text action, const rt::Value& params, Callback success = {},
                     Callback failure = {}) override;
    void getUsersInfo(const Names& ids, Callback success, Callback failure = {}) override;
    void getRequests(Callback success, Callback failure = {}) override;
    void getRequest(Text id, Callback success, Callback failure = {}) override;
    void deleteRequest(Text id, Callback success = {}, Callback failure = {}) override;
    void deleteRequests(const Names& ids) override;
    void getUser(const Names& fields, Callback success, Callback failure = {}) override;
    void getInvitableFriends(Callback success, Callback failure = {}) override;
    void sendRequest(rt::Value params, Callback success = {}, Callback failure = {}) override;
    void purchaseItem(const rt::Value& params, Callback success = {}, Callback failure = {}) override;

    std::string successText();  // "You're connected", and after the first connection how many coins it paid

    // ---- what the library reports ----

    void onLogin();  // also when the network restores a session by itself
    void onLoginFailed();
    void onLoginCanceled();
    void onLoginLost() {}
    void onPermFailed() { onLogin(); }  // the player stays logged in, with the earlier permissions
    void onPermCanceled() { onLogin(); }
    void onPermLost() { onLogin(); }
    void onLogout();
    void onInitSuccess() { send(SocialEventType::INIT_SUCCESS); }
    void onInitFailed() { send(SocialEventType::INIT_FAILED); }

private:
    void build() override;
    void startLogin(ConnectingPopup::ExitButton);
    void beginAttempt();
    void endAttempt(const rt::Message<>& event, Outcome);
    void answerWith(Outcome);
    void onProfileFetched();
    void onRefreshed();
    void welcome();
    void tellThatAllIsReady();
    void trackConnect();
    void tellSuccess();
    void onActivate();
    void disconnect();
    void refuse(const rt::Ref<BaseUIBuilderPopup>& reason, Answer);

    Callback withNewPermissions(Callback success);
    void takePermissions(const rt::Value& listed);
    bool isMissing(Text permission, const Callback& failure) const;

    ISocialLibrary& _socialLib;
    SocialDataManager& _socialData;
    bool _isLoggedIn = false, _hasJustSignedIn = false;
    bool _isUserInitiated = false, _quiet = false;
    int _untoldCoins = 0;               // paid for the first connection, not announced yet
    std::string _source;                // where the pending attempt began
    Answer _answer;                     // called when the attempt ends
    std::optional<Names> _permissions;  // empty if the network does not list permissions
    rt::Scope _attempt{*this};
};

}  // namespace game
