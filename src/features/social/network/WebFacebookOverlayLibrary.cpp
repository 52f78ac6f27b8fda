#include "features/social/network/WebFacebookOverlayLibrary.h"

#include "features/social/FacebookManager.h"
#include "features/social/network/GraphQuery.h"
#include "features/social/network/SocialAnswers.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"

namespace game {
namespace {

using namespace GraphQuery;
using rt::Value;
using Callback = ISocialLibrary::Callback;

FacebookManager& manager() {
    return FacebookManager::instance();
}

auto byResponse(const Callback& success, const Callback& failure) {
    return [success, failure](const Value& answer) { SocialAnswers::byResponse(answer, success, failure); };
}

}  // namespace

ISocialLibrary& WebFacebookOverlayLibrary::instance() {
    return Singleton::service<WebFacebookOverlayLibrary>();
}

void WebFacebookOverlayLibrary::init(std::function<void(Started)>) {
    _started.end();
    _started.on(*_facebook, SessionEvent::LOGIN_CANCELED, [] { manager().onLoginCanceled(); });
    _started.on(*_facebook, SessionEvent::LOGIN_FAILED, [] { manager().onLoginFailed(); });
    _started.on(*_facebook, SessionEvent::LOGIN_LOST, [] { manager().onLoginLost(); });
    _started.on(*_facebook, SessionEvent::LOGOUT, [] { manager().onLogout(); });
    _started.on(*_facebook, WebFacebook::INIT_SUCCESS, [] { manager().onInitSuccess(); });
    _started.on(*_facebook, WebFacebook::INIT_FAILED, [] { manager().onInitFailed(); });
    _facebook->init();
}

// If the login fails, WebFacebook sends LOGIN_FAILED, which `init` passes on to the manager.
void WebFacebookOverlayLibrary::login() {
    _facebook->getLoginStatus(guarded([this](const Value& status) {
        if (status["status"] == "connected") return manager().onLogin();
        Value scope = Value::array();
        for (const Text permission : SCOPE) scope.add(permission);
        _facebook->login(scope, [](const Value& answer) {
            if (answer["authResponse"].toBool()) manager().onLogin();
        });
    }));
}

void WebFacebookOverlayLibrary::requestNewPublishPermissions(const Names& permissions, Callback success,
                                                             Callback failure) {
    _facebook->requestNewPermissions(rt::writeRecord(permissions), byResponse(success, failure));
}

void WebFacebookOverlayLibrary::requestNewReadPermissions(const Names& permissions, Callback success,
                                                          Callback failure) {
    requestNewPublishPermissions(permissions, success, failure);
}

void WebFacebookOverlayLibrary::getPermissions(Callback success, Callback failure) {
    api("me/permissions", {Value::object({{"fields", "permission,status"}})}, success, failure);
}

// ---- requests and people ----

void WebFacebookOverlayLibrary::api(Text path, Graph graph, const Callback& success,
                                    const Callback& failure) {
    _facebook->api(std::string(FB_API_VERSION).append(path), byResponse(success, failure),
                   graph.params.set("debug", "all"), graph.method);
}

void WebFacebookOverlayLibrary::getRequests(Callback success, Callback failure) {
    api("me/apprequests", {Value::object({{"fields", REQUEST_FIELDS}})}, success, failure);
}

void WebFacebookOverlayLibrary::getRequest(Text id, Callback success, Callback failure) {
    api("/" + std::string(id), {Value::object({{"fields", REQUEST_FIELDS}})}, success, failure);
}

void WebFacebookOverlayLibrary::deleteRequest(Text id, Callback success, Callback failure) {
    api("/" + std::string(id), {Value::object({{"method", "delete"}}), "DELETE"}, success, failure);
}

void WebFacebookOverlayLibrary::deleteRequests(const Names& ids) {
    for (const std::string& id : ids) deleteRequest(id, {}, {});
}

void WebFacebookOverlayLibrary::getUser(const Names& fields, Callback success, Callback failure) {
    api("me", {Value::object({{"fields", joined(fields)}})}, success, failure);
}

void WebFacebookOverlayLibrary::getFriends(Callback success, Callback failure) {
    api("me/friends", {Value::object({{"fields", "name,installed"}, {"limit", LONGEST_LIST}})}, success,
        failure);
}

void WebFacebookOverlayLibrary::getInvitableFriends(Callback success, Callback failure) {
    api("me/invitable_friends", {Value::object({{"fields", "id,name,picture"}, {"limit", LONGEST_LIST}})},
        success, failure);
}

void WebFacebookOverlayLibrary::getUsersInfo(const Names& ids, Callback success, Callback failure) {
    api("/", {Value::object({{"ids", joined(ids)}})}, success, failure);
}

// ---- dialogs ----

void WebFacebookOverlayLibrary::showDialog(Value params, const Callback& success, const Callback& failure) {
    _facebook->ui(params.set("debug", "all"), [success, failure](const Value& result) {
        SocialAnswers::byDialog(result, success, failure);
    });
}

void WebFacebookOverlayLibrary::sendRequest(Value params, Callback success, Callback failure) {
    showDialog(params.set("method", "apprequests"), success, failure);
}

void WebFacebookOverlayLibrary::publishFeed(Value params, Callback success, Callback failure) {
    showDialog(params.set("method", "feed"), success, failure);
}

void WebFacebookOverlayLibrary::publishAction(Text action, const Value& params, Callback success,
                                              Callback failure) {
    api("me/" + actionType(action), {params, "POST"}, success, failure);
}

void WebFacebookOverlayLibrary::shareAction(Text action, const Value& params, Callback success,
                                            Callback failure) {
    _facebook->ui(Value::object({{"method", "share_open_graph"},
                                 {"action_type", actionType(action)},
                                 {"action_properties", params}}),
                  byResponse(success, failure));
}

void WebFacebookOverlayLibrary::purchaseItem(const Value& params, Callback success, Callback failure) {
    _facebook->ui(params, byResponse(success, failure));
}

}  // namespace game
