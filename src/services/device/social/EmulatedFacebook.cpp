#include "services/device/social/EmulatedFacebook.h"

#include "data/Log.h"
#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Facebook");

}  // namespace

void EmulatedFacebook::build() {
    Facebook::build();
    LOG.debug("Initializing EmulatedFacebook");
}

void EmulatedFacebook::init(Text applicationId, const rt::Stage& stage) {
    _applicationId = applicationId;
    _stage = &stage;
    _client->init(applicationId, guarded([this](const Value& session, const Value&) {
                      _session = session;
                      send(INITIALIZED);
                  }));
}

std::string EmulatedFacebook::applicationId() const {
    if (!_applicationId)
        throw std::runtime_error("Facebook.init(appId, stage) must be called when running on the emulator");
    return *_applicationId;
}

std::optional<rt::Milliseconds> EmulatedFacebook::expirationDate() const {
    return _session.has("expireDate") ? std::optional(_session["expireDate"].toInt64()) : std::nullopt;
}

bool EmulatedFacebook::isSessionValid() const {
    return !accessToken().empty() && expirationDate() > rt::now();
}

void EmulatedFacebook::login(const LoginRequest&) {
    const rt::Stage& stage = _stage ? *_stage : rt::runtime().stage();
    _client->login(rt::Rect::of(stage.size()), guarded([this](const Value& session, const Value& error) {
                       if (session.isNothing()) {
                           LOG.debug("facebookConnect() failure: null %s", rt::toJson(error).c_str());
                           return send(SessionEvent::LOGIN_FAILED, {});
                       }
                       _session = session;
                       send(SessionEvent::LOGIN, {});
                   }));
}

void EmulatedFacebook::logout() {
    _client->logout(guarded([this](const Value&, const Value&) {
        _session = {};
        send(SessionEvent::LOGOUT, {});
    }));
}

void EmulatedFacebook::refreshCurrentAccessToken(std::function<void()> callback) {
    if (callback) callback();
}

void EmulatedFacebook::showDialog(const Value&, SocialCallback) {
    throw std::runtime_error("Facebook.ui() not implemented in desktop mode");
}

void EmulatedFacebook::graph(Text path, SocialCallback callback, const Value& params, Text method) {
    _client->api(path, params, method, [callback](const Value& result, const Value& error) {
        if (callback) callback.call(error.isNothing() ? result : Value::object({{"error", error}}), {});
    });
}

}  // namespace game
