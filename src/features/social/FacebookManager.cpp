#include "features/social/FacebookManager.h"

#include "features/social/ConnectingPopup.h"
#include "features/social/ConnectionFailedPopup.h"
#include "features/social/SocialInterface.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/network/FacebookOverlayLibrary.h"
#include "features/social/network/MockSocialLibrary.h"
#include "features/social/network/WebFacebookOverlayLibrary.h"
#include "features/social/popups/FacebookReconnectPopup.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/analytics/Logging.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/AttributionNotifications.h"
#include "services/bus/SocialNotifications.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/crashes/Crashlytics.h"
#include "services/device/social/Facebook.h"
#include "services/gs/core/Utils.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/phone/PhoneSheet.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {
namespace {

using gs::SocialUtils::FACEBOOKID;
using rt::Value;

constexpr double SECONDS_TO_READ = 4;  // how long the popup shows before the login starts
constexpr int LONGEST_SILENCE_SECONDS = 60;
constexpr rt::Milliseconds READY_DELAY = 500;
constexpr std::string_view BY_THE_PLAYER = "social_connect_from";  // a button's Login::source has this prefix

// Uses the network's script on the web page, a native extension on a phone, and an imitation on a desktop.
ISocialLibrary& chooseLibrary() {
    if (!Singleton::buildConfig().MOBILE_BUILD) return WebFacebookOverlayLibrary::instance();
    const std::string os = Singleton::vantorMobile().deviceInfo().os;
    if (os == "android" || os == "iOS") return FacebookOverlayLibrary::instance();
    return MockSocialLibrary::instance();
}

std::string localized(std::string_view key) {
    return Singleton::textManager().getText(key);
}

void tellThatItIsOver() {
    bus().send(NotificationType::FB_CONNECT_POPUP_CLOSE);
}

}  // namespace

FacebookManager& FacebookManager::instance() {
    return Singleton::service<FacebookManager>();
}

FacebookManager::FacebookManager()
    : _socialLib(chooseLibrary()), _socialData(SocialDataManager::instance()) {}

void FacebookManager::build() {
    EventDispatcher::build();
    on(_socialData, SocialDataManager::REFRESHED, [this] { onRefreshed(); });
    on(bus(), NotificationType::ACTIVATE, [this] { onActivate(); });
}

// Calls `start` at once, in case the library is ready already, and again when the library reports that it is.
void FacebookManager::init(std::function<void(Started)>) {
    const auto start = [this] {
        if (!connected()) return;
        getPermissions([this](const Value&) {
            if (!_socialData.isRefreshing()) refresh();
        });
        welcome();
    };
    _socialLib.init(guarded([start](Started how) {
        if (how == Started::Initialized) start();
    }));
    start();
}

bool FacebookManager::connected() const {
    return _isLoggedIn || gs::SocialUtils::extractNetwork(Singleton::gs().socialId()) == FACEBOOKID;
}

bool FacebookManager::isSessionValid() const {
    return _socialLib.isSessionValid();
}

void FacebookManager::refresh(SocialRefresh wanted) {
    if (connected() && isSessionValid()) _socialData.refresh(wanted);
}

// ---- an attempt to connect ----

void FacebookManager::loginWithCallback(const Login& login, Answer answer) {
    if (!Singleton::networkAvailable()) return networkNotAvailablePopup(std::move(answer));
    if (!Singleton::buildConfig().FACEBOOK_ENABLE) return facebookNotEnabledPopup(std::move(answer));

    Singleton::trackingManager().socialClick(login.source, "SOCIAL_CLICK", FACEBOOKID);
    if (_isLoggedIn) {
        if (answer) answer(Outcome::None);
        return;
    }
    if (connected()) {
        if (!Singleton::tutorialManager().active()) return facebookNotEnabledPopup(std::move(answer));
        tellThatItIsOver();
        if (answer) answer(Outcome::None);
        return;
    }
    _quiet = login.quiet;
    _source = login.source;
    if (login.source.find(BY_THE_PLAYER) != login.source.npos) _isUserInitiated = true;
    _answer = std::move(answer);
    startLogin(login.hideExitButton ? ConnectingPopup::ExitButton::Hidden
                                    : ConnectingPopup::ExitButton::Shown);
}

void FacebookManager::startLogin(ConnectingPopup::ExitButton exitButton) {
    if (!_source.empty())
        Singleton::trackingManager().socialClick(_source, "SOCIAL_CONNECT_START", FACEBOOKID);
    beginAttempt();
    const bool hasPopup = Singleton::buildConfig().MOBILE_BUILD;
    if (hasPopup) rt::make<ConnectingPopup>(exitButton)->displayPopUp();
    _attempt.after(hasPopup ? SECONDS_TO_READ : 0, [this] { _socialLib.login(); });
}

// The attempt ends if the network never answers. While the player types, it is not the network that is
// silent.
void FacebookManager::beginAttempt() {
    _isLoggedIn = true;
    _attempt.end();
    _attempt.every(1, [this, secondsSilent = 0]() mutable {
        secondsSilent = PhoneSheet::isAsking() ? 0 : secondsSilent + 1;
        if (secondsSilent == LONGEST_SILENCE_SECONDS) onLoginFailed();
    });
}

// The network has logged the player in, perhaps after we had stopped waiting.
void FacebookManager::onLogin() {
    beginAttempt();
    if (Singleton::buildConfig().MOBILE_BUILD)
        Singleton::gs().setIdentifier("fbAccessToken", Facebook::instance().accessToken());
    getPermissions(
        [this](const Value&) { _socialData.refresh({.me = true}, guarded([this] { onProfileFetched(); })); });
}

void FacebookManager::onProfileFetched() {
    _attempt.end();
    _isLoggedIn = false;
    if (!connected()) return onLoginFailed();
    _hasJustSignedIn = true;
    Singleton::service<NativeManager>().crashlytics_setCustomKey("fbId", _socialData.me().profile().fbUid);
}

void FacebookManager::onLoginFailed() {
    Logging::logToKibana({"onLoginFailed"});
    endAttempt(SocialEventType::LOGIN_FAILED, Outcome::SocialLoginFailed);
}

void FacebookManager::onLoginCanceled() {
    endAttempt(SocialEventType::LOGIN_CANCELED, Outcome::SocialLoginCanceled);
}

void FacebookManager::endAttempt(const rt::Message<>& event, Outcome outcome) {
    _attempt.end();
    _isLoggedIn = false;
    _source.clear();
    Singleton::gs().setSocialId({});
    send(event);
    answerWith(outcome);
}

void FacebookManager::answerWith(Outcome outcome) {
    if (const Answer owed = std::exchange(_answer, nullptr)) owed(outcome);
}

// ---- connected ----

// Pays the coins for the first connection, whichever button started it. Each start of the game also calls
// this, in case the game was closed before they were paid.
void FacebookManager::welcome() {
    const int before = Singleton::user().getCurrencyBalance("coins");
    Singleton::user().processFBIncentive();
    _untoldCoins += Singleton::user().getCurrencyBalance("coins") - before;
    Singleton::user().setConnectedToFB(true);
}

void FacebookManager::onRefreshed() {
    if (_isLoggedIn || !connected()) return;
    welcome();
    trackConnect();
    Singleton::executeInForeground(
        guarded([this] { afterMs(READY_DELAY, [this] { tellThatAllIsReady(); }); }));
    send(SocialEventType::LOGIN);
    tellSuccess();
    answerWith(Outcome::SocialReady);
}

void FacebookManager::tellThatAllIsReady() {
    send(SocialEventType::READY);
    _hasJustSignedIn = false;
}

void FacebookManager::trackConnect() {
    const std::string source = std::exchange(_source, {});
    if (source.empty()) return Singleton::trackingManager().socialConnect("auto_connect");
    const auto report = [source](const Value& requests) {
        const Value& last = requests[0];
        const std::string invite = last["id"].toString() + "," + last["from"]["id"].toString() + "," +
                                   last["from"]["name"].toString();
        Singleton::trackingManager().socialConnect(source, last.isObject() ? invite : "");
        bus().send(NotificationType::SOCIAL);
    };
    getRequests(report, [source](const Value&) { Singleton::trackingManager().socialConnect(source); });
}

std::string FacebookManager::successText() {
    std::string text = localized(seesFriends() ? "connect_fb_success_body" : "connect_fb_success_alone");
    if (const int coins = std::exchange(_untoldCoins, 0))
        text.append("\n").append(Singleton::textManager().getText("connect_fb_success_coins", coins));
    return text;
}

void FacebookManager::tellSuccess() {
    if (Singleton::tutorialManager().active() || !_isUserInitiated || _quiet) return tellThatItIsOver();
    _isUserInitiated = false;
    const auto popup = rt::make<GenericImagePopup>("fb_connected", localized("currencystore_success_title"),
                                                   successText(), localized("ok_button_label"));
    popup->setExitCallback(&tellThatItIsOver);
    popup->displayPopUp();
}

void FacebookManager::onActivate() {
    if (_isLoggedIn) return;
    Singleton::socialInterface().refresh();
    if (Singleton::socialInterface().isSocialConnected()) InboxManager::instance().refresh();
}

bool FacebookManager::showReconnectPopup() {
    if (!connected() || isSessionValid()) return false;
    Singleton::gs().persist("postponed_publish_perms", 0,
                            Value::object({{"hasPostponedPublishPerms", false}}));
    rt::make<FacebookReconnectPopup>()->displayPopUp();
    return true;
}

// ---- disconnecting ----

void FacebookManager::logoutWithCallback(Answer answer) {
    if (!Singleton::networkAvailable()) return networkNotAvailablePopup(std::move(answer));
    if (connected()) {
        answerWith(Outcome::None);
        _answer = std::move(answer);
        return logout();
    }
    rt::make<GenericPopup>(localized("uhoh_title"), localized("already_disconnected_body"))
        ->displayPopUp([answer = std::move(answer)] {
            if (answer) answer(Outcome::None);
        });
}

void FacebookManager::logout() {
    _socialLib.logout();
    onLogout();
}

// The web page also reports a logout that the game itself started. The player is then already disconnected.
void FacebookManager::onLogout() {
    if (!connected()) return;
    disconnect();
    rt::make<GenericPopup>(localized("success_title"), localized("disconnect_fb_success_body"))
        ->displayPopUp();
    answerWith(Outcome::SocialLogout);
}

void FacebookManager::logoutWithoutPopup() {
    _socialLib.logout();
    disconnect();
}

void FacebookManager::disconnect() {
    _attempt.end();
    _isLoggedIn = false;
    _permissions.reset();
    Singleton::gs().setSocialId({});
    send(SocialEventType::LOGOUT);
}

// ---- when no login is tried ----

void FacebookManager::networkNotAvailablePopup(Answer answer) {
    refuse(rt::make<NetworkUnavailablePopup>(), std::move(answer));
}

void FacebookManager::facebookNotEnabledPopup(Answer answer) {
    refuse(rt::make<ConnectionFailedPopup>(), std::move(answer));
}

void FacebookManager::refuse(const rt::Ref<BaseUIBuilderPopup>& reason, Answer answer) {
    reason->setExitCallback([answer = std::move(answer)] {
        tellThatItIsOver();
        if (answer) answer(Outcome::None);
    });
    reason->displayPopUp();
}

// ---- permissions ----

bool FacebookManager::hasPermissionGranted(Text permission) const {
    return std::ranges::count(_permissions.value_or(Facebook::instance().permissions()), permission) > 0;
}

// The permissions of an expired session are unknown. We then assume that the player shares their friends.
bool FacebookManager::seesFriends() const {
    return !isSessionValid() || hasPermissionGranted(PERMISSION_USER_FRIENDS);
}

bool FacebookManager::readPermissions() const {
    return hasPermissionGranted(PERMISSION_USER_FRIENDS) && hasPermissionGranted(PERMISSION_EMAIL);
}

void FacebookManager::checkReadPermissions(Callback success, Callback failure) {
    if (!readPermissions())
        return requestNewReadPermissions(
            {std::string(PERMISSION_USER_FRIENDS), std::string(PERMISSION_EMAIL)}, std::move(success),
            std::move(failure));
    if (success) success({});
}

void FacebookManager::checkPublishPermissions(Callback success, Callback failure) {
    if (!publishPermissions())
        return requestNewPublishPermissions({std::string(PERMISSION_PUBLISH_ACTIONS)}, std::move(success),
                                            std::move(failure));
    if (success) success({});
}

void FacebookManager::requestNewReadPermissions(const Names& permissions, Callback success,
                                                Callback failure) {
    _quiet = false;
    _socialLib.requestNewReadPermissions(permissions, withNewPermissions(std::move(success)),
                                         std::move(failure));
}

void FacebookManager::requestNewPublishPermissions(const Names& permissions, Callback success,
                                                   Callback failure) {
    _quiet = false;
    _socialLib.requestNewPublishPermissions(permissions, withNewPermissions(std::move(success)),
                                            std::move(failure));
}

void FacebookManager::askToSeeFriends() {
    const auto ask = guarded([this] {
        if (seesFriends()) return;
        if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
        requestNewReadPermissions({std::string(PERMISSION_USER_FRIENDS)});
        _quiet = true;
    });
    rt::make<GenericPopup>(localized("uhoh_title"), localized("friends_list_denied"),
                           localized("ok_button_label"), ask)
        ->displayPopUp();
}

// The new permissions may reveal friends who could not be seen before.
ISocialLibrary::Callback FacebookManager::withNewPermissions(Callback success) {
    return guarded([this, success](const Value& answer) {
        getPermissions([this, success, answer](const Value&) {
            refresh();
            if (success) success(answer);
        });
    });
}

void FacebookManager::getPermissions(Callback success, Callback failure) {
    _socialLib.getPermissions(guarded([this, success](const Value& listed) {
                                  takePermissions(listed);
                                  if (success) success(listed);
                              }),
                              std::move(failure));
}

// Only the web page sends this list. On a phone, the library knows the permissions.
void FacebookManager::takePermissions(const Value& listed) {
    if (!listed.isArray()) return;
    _permissions.emplace();
    for (const Value& entry : listed.elements())
        if (entry["status"] == PERMISSION_GRANTED) _permissions->push_back(entry["permission"].toString());
}

bool FacebookManager::isMissing(Text permission, const Callback& failure) const {
    if (hasPermissionGranted(permission)) return false;
    if (failure) failure(Value::object({{"response", "permissions denied"}}));
    return true;
}

// ---- calls passed on to the library ----

void FacebookManager::getFriends(Callback success, Callback failure) {
    if (!isMissing(PERMISSION_USER_FRIENDS, failure)) _socialLib.getFriends(success, failure);
}

void FacebookManager::publishFeed(Value params, Callback success, Callback failure) {
    if (!isMissing(PERMISSION_PUBLISH_ACTIONS, failure))
        _socialLib.publishFeed(std::move(params), success, failure);
}

void FacebookManager::publishAction(Text action, const Value& params, Callback success, Callback failure) {
    if (!isMissing(PERMISSION_PUBLISH_ACTIONS, failure))
        _socialLib.publishAction(action, params, success, failure);
}

void FacebookManager::shareAction(Text action, const Value& params, Callback success, Callback failure) {
    if (!isMissing(PERMISSION_PUBLISH_ACTIONS, failure))
        _socialLib.shareAction(action, params, success, failure);
}

void FacebookManager::getUsersInfo(const Names& ids, Callback success, Callback failure) {
    if (isSessionValid()) _socialLib.getUsersInfo(ids, success, failure);
}

void FacebookManager::getRequests(Callback success, Callback failure) {
    _socialLib.getRequests(success, failure);
}

void FacebookManager::getRequest(Text id, Callback success, Callback failure) {
    _socialLib.getRequest(id, success, failure);
}

void FacebookManager::deleteRequest(Text id, Callback success, Callback failure) {
    _socialLib.deleteRequest(id, success, failure);
}

void FacebookManager::deleteRequests(const Names& ids) {
    _socialLib.deleteRequests(ids);
}

void FacebookManager::getUser(const Names& fields, Callback success, Callback failure) {
    _socialLib.getUser(fields, success, failure);
}

void FacebookManager::getInvitableFriends(Callback success, Callback failure) {
    _socialLib.getInvitableFriends(success, failure);
}

void FacebookManager::sendRequest(Value params, Callback success, Callback failure) {
    _socialLib.sendRequest(std::move(params), success, failure);
}

void FacebookManager::purchaseItem(const Value& params, Callback success, Callback failure) {
    _socialLib.purchaseItem(params, success, failure);
}

void TutorialManager::listenForConnections() {
    on(FacebookManager::instance(), SocialEventType::READY, [this] {
        if (FacebookManager::instance().hasJustSignedIn()) deactivateIf(MAP);  // READY follows refreshes too
    });
}

}  // namespace game
