#include "services/gs/net/HttpManager.h"

#include "runtime/net/Http.h"
#include "services/gs/core/APIError.h"
#include "services/gs/core/Injector.h"
#include "services/gs/core/Utils.h"

namespace game::gs {
namespace {

const Injectable<DefaultHttpManager, Environment, Debug> CLASS{"com.vantor.gs.http.DefaultHttpManager"};

constexpr std::string_view METHODS[] = {"", "GET", "POST", "PUT", "DELETE", "HEAD", "OPTIONS"};

std::optional<std::string> bytesOf(const rt::Value& body) {
    if (body.isNothing()) return std::nullopt;
    if (!body.isObject()) return body.toString();
    std::string form;
    for (const auto& [name, value] : body.members())
        form += (form.empty() ? "" : "&") + rt::urlEncode(name) + "=" + rt::urlEncode(value.toString());
    return form;
}

HttpError errorOf(const rt::HttpResponse& response) {
    using Failure = rt::HttpResponse::Failure;
    switch (response.failure) {
    case Failure::None:
        return {.message = "General HTTP Error", .code = response.status, .body = response.body};
    case Failure::TimedOut: return {"Request timeout", response.status};
    case Failure::Invalid:
        return {"Security Error", response.status, HttpError::Kind::SecurityHttpError,
                response.error.empty() ? "Unknown SecurityError" : response.error};
    default:
        return {"I/O Error", response.status, HttpError::Kind::IOHttpError,
                response.error.empty() ? "Unknown IOError" : response.error};
    }
}

}  // namespace

bool isHeaderText(std::string_view text) {
    constexpr std::size_t LONGEST = 128;
    return text.size() <= LONGEST && std::ranges::all_of(text, [](char c) { return c > ' ' && c <= '~'; });
}

void SimpleHttpRequest::onSuccess(const BasicHttpResponse& response) const {
    if (successCallback) successCallback(response);
}

void SimpleHttpRequest::onError(const HttpError& error) const {
    if (errorCallback) errorCallback(error);
}

void SimpleHttpRequest::onHttpStatus(int status) const {
    if (httpStatusCallback) httpStatusCallback(status);
}

DefaultHttpManager::DefaultHttpManager(Environment& environment, Debug& debug) : _debug(debug) {
    if (const int timeout = environment.startupInfo()["http"]["timeout"].toInt(); timeout > 0)
        _defaultTimeout = timeout;
}

void DefaultHttpManager::load(SimpleHttpRequest wanted) {
    if (!std::ranges::count(METHODS, wanted.method)) throw APIError("Invalid HTTP method specified");
    if (_debug.getDebug(DebugFlags::FAKE_OFFLINE).toBool()) {
        afterMs(0, [wanted] { wanted.onError({"Load Error"}); });
        return;
    }

    const std::int64_t timeout = wanted.timeout > 0 ? wanted.timeout : _defaultTimeout;
    rt::HttpRequest sent{wanted.url, wanted.method, bytesOf(wanted.body), {}, timeout, timeout};
    for (const auto& [name, value] : wanted.headers.members())
        sent.headers.push_back({name, value.toString()});
    if (!wanted.contentType.empty()) sent.headers.push_back({"Content-Type", wanted.contentType});

    rt::HttpTransfer& transfer = request(std::move(sent));
    transfer.onProgress([wanted, running = rt::Held(transfer)](const rt::HttpProgress& progress) {
        if (std::size_t(progress.received) <= LARGEST_REPLY) return;
        running.cancel();
        wanted.onError({"General HTTP Error", progress.status});
    });
    transfer.then([wanted](const rt::HttpResponse& response) {
        if (response.status != 0) wanted.onHttpStatus(response.status);
        if (!response.ok() || response.status > 201) return wanted.onError(errorOf(response));
        rt::Value headers = rt::Value::object();
        for (const auto& [name, value] : response.headers) headers.set(StringUtils::toLowerCase(name), value);
        wanted.onSuccess({response.status, response.body, headers});
    });
}

}  // namespace game::gs
