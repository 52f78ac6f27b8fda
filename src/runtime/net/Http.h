// HTTP, any number of requests at once, without a thread
//
//     request({.url = server + "/state", .body = json}).then([this](const HttpResponse& response) { ... });
//
// The transfers are polled at the start of every frame, also in the background. A request is cancelled with
// its scope or by its handle, and then never calls back. Otherwise its callback is called exactly once, never
// before `request` has returned. Certificates are checked everywhere except on loopback.
#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace rt {

struct HttpHeader {
    std::string name;
    std::string value;
};

struct HttpRequest {
    std::string url;                  // http or https
    std::string method;               // empty: POST with a body, else GET
    std::optional<std::string> body;  // any bytes
    std::vector<HttpHeader> headers;
    std::optional<Milliseconds> idleTimeout;  // the longest time without any data; if empty, Http's default
    std::optional<Milliseconds> timeout;      // for the whole request
};

struct HttpResponse {
    enum class Failure { None, TimedOut, Unreachable, Invalid };

    Failure failure = Failure::None;
    std::string error;  // for the log
    int status = 0;
    std::vector<HttpHeader> headers;
    std::string body;

    bool ok() const { return failure == Failure::None && status >= 200 && status < 300; }
    std::string_view header(std::string_view name) const;  // case-insensitive; empty if there is none
};

struct HttpProgress {
    int status = 0;
    std::int64_t received = 0;
    std::optional<std::int64_t> total;
};

class HttpTransfer : public Registration {
public:
    HttpTransfer(Scope&, HttpRequest);
    ~HttpTransfer() override;

    HttpTransfer& onProgress(Function<void(const HttpProgress&)>);  // in each frame that brought data
    HttpTransfer& then(Function<void(const HttpResponse&)>);

private:
    friend class Http;
    struct Connection;

    void report();
    void letGo() override;

    std::unique_ptr<Connection> _connection;
    Function<void(const HttpProgress&)> _onProgress;
    Function<void(const HttpResponse&)> _onEnd;
};

// `runtime().get<Http>()`. Objects use it through their function `request`.
class Http : public Object {
public:
    Http();

    void setDefaultIdleTimeout(Milliseconds timeout) { _defaultIdleTimeout = timeout; }
    HttpTransfer& start(Scope&, HttpRequest);

    // Call it before the program ends. Open requests fail if they do not complete within `patience`.
    void finish(Milliseconds patience);

    // Requests to addresses that begin with `prefix` go to `target` instead; with an empty target they fail.
    void route(const std::string& prefix, std::string target);
    bool hasRoute(const std::string& prefix) const { return _routes.contains(prefix); }
    std::string routed(const std::string& url) const;

    // Lets this program answer the requests itself: a Responder takes each request and returns a function,
    // which is called every frame until it returns the response. Timeouts then follow the runtime's clock.
    using Answering = std::function<std::optional<HttpResponse>()>;
    using Responder = std::function<Answering(const HttpRequest&)>;
    void route(const std::string& prefix, Responder);

private:
    struct Pool;
    struct Route {
        std::string target;
        Responder responder;
    };

    ~Http() override;
    void build() override;
    void poll();
    bool isBusy() const;

    std::unique_ptr<Pool> _pool;  // created by the first request that uses the network
    std::map<std::string, Route> _routes;
    std::vector<Held<HttpTransfer>> _transfers;
    Milliseconds _defaultIdleTimeout = 30'000;
};

std::string urlEncode(std::string_view);
bool isLoopback(const std::string& url);

}  // namespace rt
