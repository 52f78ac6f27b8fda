#include "features/social/network/FacebookOverlayLibrary.h"

#include "data/formats/Json.h"
#include "features/social/FacebookManager.h"
#include "features/social/network/GraphQuery.h"
#include "features/social/network/SocialAnswers.h"
#include "runtime/Runtime.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/device/bridge/TryNative.h"
#include "services/device/social/Facebook.h"

namespace game {
namespace {

using namespace GraphQuery;
using rt::Value;

constexpr std::string_view PUBLISH = FacebookManager::PERMISSION_PUBLISH_ACTIONS;

FacebookManager& manager() {
    return FacebookManager::instance();
}

}  // namespace

ISocialLibrary& FacebookOverlayLibrary::instance() {
    return Singleton::service<FacebookOverlayLibrary>();
}

void FacebookOverlayLibrary::init(std::function<void(Started)> onInitialized) {
    Facebook& facebook = Facebook::instance();
    _started.end();
    _started.on(facebook, Facebook::INITIALIZED, [this, onInitialized] {
        listen();
        if (onInitialized) onInitialized(Started::Initialized);
    });
    _started.on(facebook, Facebook::ACTIVATED, [onInitialized] {
        if (onInitialized) onInitialized(Started::Activated);
    });
    facebook.init(Singleton::gameConfig().FB_APP_ID, rt::runtime().stage());
}

// ---- the session ----

void FacebookOverlayLibrary::listen() {
    if (std::exchange(_isListening, true)) return;
    Facebook& facebook = Facebook::instance();
    on(facebook, SessionEvent::LOGIN, [this] { settle(&Question::granted); });
    on(facebook, SessionEvent::LOGIN_CANCELED, [this] { settle(&Question::refused); });
    on(facebook, SessionEvent::LOGIN_FAILED, [this] { settle(&Question::failed); });
    on(facebook, SessionEvent::LOGIN_LOST, [] { manager().onLoginLost(); });
}

void FacebookOverlayLibrary::ask(Question question, const std::function<void()>& askThePlayer) {
    listen();
    _questions.push_back(std::move(question));
    if (!tryNative(askThePlayer)) settle(&Question::failed);
}

// If no question is open, the network has restored a session by itself.
void FacebookOverlayLibrary::settle(std::function<void()> Question::*outcome) {
    if (_questions.empty()) {
        if (outcome == &Question::granted) manager().onLogin();
        return;
    }
    const Question answered = std::move(_questions.front());
    _questions.pop_front();
    if (answered.*outcome) (answered.*outcome)();
}

// Drops earlier questions that were never answered.
void FacebookOverlayLibrary::login() {
    _questions.clear();
    ask({.granted = [] { manager().onLogin(); },
         .refused = [] { manager().onLoginCanceled(); },
         .failed = [] { manager().onLoginFailed(); }},
        [] {
            Facebook::instance().loginWithReadPermissions(
                {std::string(FacebookManager::PERMISSION_PUBLIC_PROFILE),
                 std::string(FacebookManager::PERMISSION_EMAIL),
                 std::string(FacebookManager::PERMISSION_USER_FRIENDS)});
        });
}

void FacebookOverlayLibrary::logout() {
    _questions.clear();
    tryNative([] { Facebook::instance().logout(); });
}

bool FacebookOverlayLibrary::isSessionValid() const {
    return Facebook::instance().isSessionValid();
}

static auto telling(const ISocialLibrary::Callback& callback) {
    return [callback] { SocialAnswers::give(callback, {}); };
}

void FacebookOverlayLibrary::requestNewPublishPermissions(const Names& permissions, Callback success,
                                                          Callback failure) {
    ask({telling(success), telling(failure), telling(failure)},
        [permissions] { Facebook::instance().loginWithPublishPermissions(permissions); });
}

void FacebookOverlayLibrary::requestNewReadPermissions(const Names& permissions, Callback success,
                                                       Callback failure) {
    ask({telling(success), telling(failure), telling(failure)},
        [permissions] { Facebook::instance().loginWithReadPermissions(permissions); });
}

// Passes on no list: the extension itself knows which permissions the player has given.
void FacebookOverlayLibrary::getPermissions(Callback success, Callback) {
    SocialAnswers::give(success, {});
}

void FacebookOverlayLibrary::onGetPermissionSuccess(const Value& permissions) {
    const auto allowsIt = [](const Value& entry) {
        return entry == PUBLISH ||
               (entry["permission"] == PUBLISH && entry["status"] == FacebookManager::PERMISSION_GRANTED);
    };
    std::ranges::any_of(permissions.elements(), allowsIt) ? manager().onLogin() : onGetPermissionFail();
}

void FacebookOverlayLibrary::onGetPermissionFail() {
    ask({.granted = [] { manager().onLogin(); },
         .refused = [] { manager().onPermCanceled(); },
         .failed = [] { manager().onPermFailed(); }},
        [] {
            Facebook::instance().loginWithPublishPermissions({std::string(PUBLISH)},
                                                             Facebook::FBSessionDefaultAudienceFriends);
        });
}

// ---- requests and people ----

void FacebookOverlayLibrary::graph(Text path, const Value& params, Text method, const Callback& success,
                                   const Callback& failure) {
    const auto answered = [success, failure](const Value& answer) {
        SocialAnswers::byResponse(answer, success, failure);
    };
    if (!tryNative([&] { Facebook::instance().api(path, params, SocialCallback(answered), Value(method)); }))
        SocialAnswers::give(failure, {});
}

void FacebookOverlayLibrary::getRequests(Callback success, Callback failure) {
    graph("me/apprequests", Value::object({{"fields", REQUEST_FIELDS}}), "GET", success, failure);
}

void FacebookOverlayLibrary::getRequest(Text id, Callback success, Callback failure) {
    graph(id, Value::object({{"fields", REQUEST_FIELDS}}), "GET", success, failure);
}

void FacebookOverlayLibrary::deleteRequest(Text id, Callback success, Callback failure) {
    graph(id, Value::object({{"method", "delete"}}), "POST", success, failure);
}

void FacebookOverlayLibrary::deleteRequests(const Names& ids) {
    for (const std::string& id : ids) deleteRequest(id, {}, {});
}

void FacebookOverlayLibrary::getUser(const Names& fields, Callback success, Callback failure) {
    graph("me", Value::object({{"fields", joined(fields)}}), "GET", success, failure);
}

void FacebookOverlayLibrary::getFriends(Callback success, Callback failure) {
    graph("me/friends", Value::object({{"fields", "name,installed"}, {"limit", LONGEST_LIST}}), "GET",
          success, failure);
}

void FacebookOverlayLibrary::getInvitableFriends(Callback success, Callback failure) {
    graph("me/invitable_friends", Value::object({{"fields", "id,name,picture"}, {"limit", LONGEST_LIST}}),
          "GET", success, failure);
}

void FacebookOverlayLibrary::getUsersInfo(const Names& ids, Callback success, Callback failure) {
    graph("/", Value::object({{"ids", joined(ids)}}), "GET", success, failure);
}

// ---- dialogs ----

void FacebookOverlayLibrary::showDialog(const Value& params, const Callback& success,
                                        const Callback& failure) {
    const auto answered = [success, failure](const Value&, const Value& result) {
        SocialAnswers::byDialog(result, success, failure);
    };
    if (!tryNative([&] { Facebook::instance().ui(params, answered); })) SocialAnswers::give(failure, {});
}

void FacebookOverlayLibrary::sendRequest(Value params, Callback success, Callback failure) {
    if (params["action_type"] == "send") params.set("action_type", Facebook::FBOpenGraphActionTypeSend);
    if (params["action_type"] == "askfor") params.set("action_type", Facebook::FBOpenGraphActionTypeAskFor);
    showDialog(params.set("frictionless", false).set("method", Facebook::DIALOG_METHOD_GAME_REQUEST), success,
               failure);
}

void FacebookOverlayLibrary::publishFeed(Value params, Callback success, Callback failure) {
    showDialog(params.set("method", Facebook::DIALOG_METHOD_FEED), success, failure);
}

void FacebookOverlayLibrary::publishAction(Text action, const Value& params, Callback success,
                                           Callback failure) {
    graph("me/" + actionType(action), params, "POST", success, failure);
}

void FacebookOverlayLibrary::shareAction(Text action, const Value& params, Callback success,
                                         Callback failure) {
    showDialog(Value::object({{"method", Facebook::DIALOG_METHOD_FEED},
                              {"action_type", actionType(action)},
                              {"action_properties", rt::toJson(params)}}),
               success, failure);
}

// `params` already contains the name of the dialog.
void FacebookOverlayLibrary::purchaseItem(const Value& params, Callback success, Callback failure) {
    const auto answered = [success, failure](const Value&, const Value& result) {
        SocialAnswers::byResponse(result, success, failure);
    };
    if (!tryNative([&] { Facebook::instance().ui(params, answered); })) SocialAnswers::give(failure, {});
}

}  // namespace game
