#include "features/social/network/WebFacebook.h"

#include "data/formats/Json.h"
#include "features/social/network/SocialAnswers.h"
#include "runtime/Runtime.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"

namespace game {
namespace {

using rt::Value;

// The page runs this function for every call. The functions of the network's own script, `FB`, take their
// callback last; only "login" takes it first.
constexpr std::string_view SCRIPT = R"(window.__doFBCall = function (method, params, callbackId) {
    var answer = function (response) { document.getElementById("game").jsCallback(callbackId, response); };
    if (params[2] && "fb_explicitly_shared" in params[2]) params[2]["fb:explicitly_shared"] = true;
    params.push(answer);
    if (method === "login") params.reverse();
    return FB[method].apply(FB, params);
};)";

constexpr int MOST_CALLS_A_MOMENT = 1'000'000;

}  // namespace

void WebFacebook::build() {
    EventDispatcher::build();
    if (!_page) return;
    const Value& origins = Singleton::gameConfig().descriptor["webScriptOrigins"];
    for (const Value& origin : origins.elements()) _page->allowDomain(origin.text());
}

void WebFacebook::init() {
    if (!_page) return send(INIT_FAILED, {});
    _page->addCallback("jsCallback", guarded([this](const Value& arguments) { jsCallback(arguments); }));
    _page->call("eval", Value::array({SCRIPT}));
    send(INIT_SUCCESS, {});
}

void WebFacebook::jsCallback(const Value& arguments) {
    const auto waiting = _callbacks.extract(arguments[0].toString());
    if (waiting) SocialAnswers::give(waiting.mapped(), arguments[1]);
}

Value WebFacebook::call(Text method, const Value& arguments, Callback callback) {
    if (!_page) return {};
    const std::string id = std::string(method) + ":" + rt::toJson(arguments) + ":" +
                           std::to_string(rt::now()) + ":" +
                           std::to_string(rt::runtime().random().below(MOST_CALLS_A_MOMENT + 1));
    _callbacks[id] = std::move(callback);
    return _page->call("__doFBCall", Value::array({method, arguments, id}));
}

void WebFacebook::getLoginStatus(Callback callback) {
    call("getLoginStatus", Value::array(), std::move(callback));
}

Value WebFacebook::getAuthResponse() {
    return call("getAuthResponse", Value::array(), {});
}

void WebFacebook::login(const Value& permissions, Callback callback) {
    call("login", Value::array({permissions}), guarded([this, callback](const Value& answer) {
             send(answer["authResponse"].toBool() ? SessionEvent::LOGIN : SessionEvent::LOGIN_FAILED, {});
             SocialAnswers::give(callback, answer);
         }));
}

void WebFacebook::logout(Callback callback) {
    call("logout", Value::array(), guarded([this, callback](const Value& answer) {
             send(SessionEvent::LOGOUT, {});
             SocialAnswers::give(callback, answer);
         }));
}

void WebFacebook::requestNewPermissions(const Value& permissions, Callback callback) {
    ui(Value::object({{"method", "oauth"}, {"scope", permissions.toString()}}), std::move(callback));
}

void WebFacebook::ui(const Value& params, Callback callback) {
    call("ui", Value::array({params}), std::move(callback));
}

void WebFacebook::api(Text path, Callback callback, const Value& params, Text method) {
    call("api", Value::array({path, method, params}), std::move(callback));
}

}  // namespace game
