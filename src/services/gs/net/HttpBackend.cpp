#include "services/gs/net/HttpBackend.h"

#include "data/DataUtils.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "runtime/net/Http.h"
#include "services/gs/GS.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/PlatformUtils.h"
#include "services/gs/core/Utils.h"
#include "services/gs/net/HttpManager.h"

namespace game::gs {
namespace {

using rt::Value;

constexpr Logger LOG = getLogger("com.vantor.gs.backend.HttpBackend");
const Injectable<HttpBackend, Environment, SystemServices, DeviceOnly> CLASS{LOG.name()};

constexpr int OK = 200, FORBIDDEN = 403;

Value objectIn(const std::string& bytes) {
    if (bytes.size() > HttpBackend::LARGEST_REPLY) return {};
    const Value body = rt::tryParseJson(bytes).value_or(Value());
    return body.isObject() && rt::DataUtils::depthOf(body) <= HttpBackend::DEEPEST_REPLY ? body : Value();
}

}  // namespace

void ConnectionChecker::performInitialCheck() {
    request({.url = std::string(GS::HOME) + "crossdomain.xml"})
        .then(
            [this](const rt::HttpResponse& response) { notifyStatusChange(response.ok(), Notify::Always); });
}

void ConnectionChecker::notifyStatusChange(bool available, Notify notify) {
    if (std::exchange(_available, available) != available || notify == Notify::Always)
        send(ConnectionStatusEvent::CONNECTION_STATUS_CHANGED, {available});
}

HttpBackend::HttpBackend(Environment& environment, SystemServices& system, DeviceOnlyPersistence& persistence)
    : _persistence(persistence), _settings(environment.startupInfo()["http"]) {
    const auto fillIn = [this](std::string_view key, const Value& otherwise) {
        if (!_settings[key].toBool()) _settings.set(key, otherwise);
    };
    fillIn("url", std::string(GS::HOME).append("gs/"));
    fillIn("gameId", environment.startupInfo()["gameId"]);
    fillIn("deviceId", system.deviceIdentifier);
    _baseUrl = _settings["url"].toString() + _settings["gameId"].toString() + "/";
}

void HttpBackend::build() {
    Backend::build();
    if (!_settings["gameId"].toBool()) throw APIError("Missing gameId");
    _handle = _persistence.registerObject(*this);
    _lastClientId = _clientId;
    if (!PlatformUtils::isMobile()) return;

    constexpr auto STATUS = ConnectionStatusEvent::CONNECTION_STATUS_CHANGED;
    _checker = rt::make<ConnectionChecker>();
    on(*_checker, STATUS, [this, STATUS](const ConnectionStatusEvent& status) { send(STATUS, status); });
    afterMs(0, [this] { _checker->performInitialCheck(); });
}

std::vector<rt::HttpHeader> HttpBackend::headers() const {
    if (_authenticated) return {{"X-GS-ClientId", _clientId}};
    std::vector<rt::HttpHeader> credentials{{"X-GS-User", _settings["user"].toString()},
                                            {"X-GS-Password", _settings["password"].toString()},
                                            {"X-GS-Last-ClientId", _lastClientId},
                                            {"X-GS-DeviceId", _settings["deviceId"].toString()},
                                            {"X-GS-DeviceKey", _settings["deviceKey"].toString()}};
    std::erase_if(credentials, [](const rt::HttpHeader& header) { return header.value.empty(); });
    return credentials;
}

void HttpBackend::sendRequest(const Request& record) {
    cancelRequest(record.id);
    if (!_baseUrl.starts_with("https://") && !rt::isLoopback(_baseUrl)) {
        _running[record.id] = afterMs(0, [this, id = record.id] {
            onFailure(id, {rt::HttpResponse::Failure::Invalid, "plain http is for this machine only"});
        });
        return;
    }

    rt::HttpRequest post{.url = _baseUrl + record.name,
                         .body = rt::toJson(record.params),
                         .headers = headers(),
                         .timeout = TRANSPORT_TIMEOUT};
    if (post.body->size() >= GZIP_MIN_LENGTH) {
        post.body = rt::gzip(*post.body);
        post.headers.push_back({"Content-Encoding", "gzip"});
    }
    post.headers.push_back({"Content-Type", "application/json"});

    const auto onEnd = [this, record, withSession = _authenticated](const rt::HttpResponse& response) {
        if (response.failure == rt::HttpResponse::Failure::None)
            onAnswer(record, withSession, response);
        else
            onFailure(record.id, response);
    };
    const auto refuseFlood = [onEnd](const rt::HttpProgress& progress) {
        if (std::size_t(progress.received) > LARGEST_REPLY) onEnd({.status = progress.status});
    };
    _running[record.id] = request(std::move(post)).onProgress(refuseFlood).then(onEnd);
}

void HttpBackend::cancelRequest(RequestId id) {
    if (const auto running = _running.extract(id)) running.mapped().cancel();
}

void HttpBackend::onAnswer(const Request& record, bool withSession, const rt::HttpResponse& response) {
    cancelRequest(record.id);
    if (_checker) _checker->notifyStatusChange(true, ConnectionChecker::Notify::Always);
    Value reply = objectIn(response.body);
    adoptClientId(response, reply);

    if (response.status == FORBIDDEN && withSession) {
        _authenticated = false;
        return sendRequest(record);
    }
    if (response.status != OK) {
        const std::string reason = reply["_error"].toString("Unknown");
        LOG.info("Server error: %s - %s", response.status, reason);
        reply = Value::object({{"_error", sprintf("%s - %s", response.status, reason)}});
    } else {
        _authenticated = !_clientId.empty();
    }
    if (reply.isAbsent()) {
        std::string start = response.body.substr(0, BAD_RESPONSE_TRIM_LENGTH);
        start = start.substr(0, StringUtils::toLowerCase(start).find("clientid"));  // the id is secret
        LOG.info("Server error: wrong response after HTTP Status 200. Partial response: %s", start);
        reply.set("_error", "Bad response from server");
    }
    reply.set("_networkResult", int(NetworkResult::SUCCESS)).set("_statusCode", response.status);
    if (delegate) delegate->onResponse(record.id, reply);
}

void HttpBackend::onFailure(RequestId id, const rt::HttpResponse& response) {
    using Failure = rt::HttpResponse::Failure;
    cancelRequest(id);
    const int status = response.status;
    if (response.failure == Failure::Invalid) {
        const std::string message = response.error.empty() ? "Unknown SecurityError" : response.error;
        LOG.info("onSecurityError(%s)", message);
        return fail(id, status, message, sprintf("%s - %s", status, message));
    }
    if (_checker) _checker->notifyStatusChange(false);
    const std::string message = response.error.empty() ? "Unknown IOError" : response.error;
    LOG.info("onIoError(%s)", message);
    if (status != 0) return fail(id, status, message, sprintf("HTTP %s: %s", status, message));
    fail(id, status, message,
         response.failure == Failure::Unreachable ? sprintf("Server unreachable (%s)", message) : message);
}

void HttpBackend::adoptClientId(const rt::HttpResponse& response, const Value& body) {
    constexpr std::string_view HEADER = "x-gs-clientid";
    std::string_view id = response.header(HEADER);
    if (response.headers.empty())
        for (const auto& [name, value] : body["_h"].members())
            if (StringUtils::toLowerCase(name) == HEADER) id = value.text();
    if (id.empty() || id == _clientId || !isHeaderText(id)) return;
    setClientId(id);
    _persistence.persist(*this);
}

void HttpBackend::setClientId(std::string_view id) {
    _clientId = id;
    send(GSEvent::CLIENT_ID_CHANGE);
}

}  // namespace game::gs
