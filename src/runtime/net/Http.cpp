#include "runtime/net/Http.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

#include <chrono>
#include <curl/curl.h>

namespace rt {
namespace {

using Clock = std::chrono::steady_clock;
using Failure = HttpResponse::Failure;

constexpr std::size_t LARGEST_BODY = 32 << 20;
constexpr long MOST_REDIRECTS = 5;
constexpr int VIRTUAL_FRAME_WAIT_MS = 2;

template <class T, auto cleanUp> using Owned = std::unique_ptr<T, decltype([](T* thing) { cleanUp(thing); })>;

// Returns a part of the URL, as curl reads it for a request. Empty if the URL is invalid.
std::string partOf(const std::string& url, CURLUPart which) {
    const Owned<CURLU, curl_url_cleanup> parsed(curl_url());
    char* part = nullptr;
    if (curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return {};
    if (curl_url_get(parsed.get(), which, &part, 0) != CURLUE_OK) return {};
    return Owned<char, curl_free>(part).get();
}

bool breaksLine(const HttpHeader& header) {
    return (header.name + header.value).find_first_of("\r\n") != std::string::npos;
}

Failure failureOf(CURLcode code) {
    switch (code) {
    case CURLE_OK: return Failure::None;
    case CURLE_OPERATION_TIMEDOUT: return Failure::TimedOut;
    case CURLE_URL_MALFORMAT:
    case CURLE_UNSUPPORTED_PROTOCOL: return Failure::Invalid;
    default: return Failure::Unreachable;
    }
}

}  // namespace

std::string_view HttpResponse::header(std::string_view name) const {
    const auto sameLetter = [](unsigned char a, unsigned char b) {
        return std::tolower(a) == std::tolower(b);
    };
    for (const HttpHeader& header : headers)
        if (std::ranges::equal(header.name, name, sameLetter)) return header.value;
    return {};
}

std::string urlEncode(std::string_view text) {
    if (text.empty()) return {};
    const Owned<char, curl_free> encoded(curl_easy_escape(nullptr, text.data(), int(text.size())));
    return encoded.get();
}

bool isLoopback(const std::string& url) {
    const std::string host = partOf(url, CURLUPART_HOST);
    return host == "localhost" || host == "127.0.0.1" || host == "[::1]";
}

// ---- one transfer ----

struct HttpTransfer::Connection {
    explicit Connection(HttpRequest wanted) : request(std::move(wanted)) {}
    Connection(const Connection&) = delete;
    ~Connection() {
        if (pool) curl_multi_remove_handle(pool, easy);
        curl_easy_cleanup(easy);
        curl_slist_free_all(headerLines);
    }

    void open(CURLM*);
    void describeRequest();
    void watchForSilence();
    void askResponder();
    void giveUp();
    void finish(Failure, std::string error);
    HttpProgress progress() const;

    template <class T> void set(CURLoption option, T value) { curl_easy_setopt(easy, option, value); }
    curl_off_t amount(CURLINFO what) const {
        curl_off_t value = 0;
        curl_easy_getinfo(easy, what, &value);
        return value;
    }
    static std::size_t receive(char* bytes, std::size_t, std::size_t count, void* self);

    HttpRequest request;
    HttpResponse response;
    Http::Answering answering;  // set instead of `easy`, if a Responder answers
    Milliseconds askedAt = sinceStart();
    CURL* easy = nullptr;
    CURLM* pool = nullptr;
    curl_slist* headerLines = nullptr;
    Clock::time_point lastHeard = Clock::now();
    curl_off_t bytesMoved = 0;
    std::size_t bytesReported = 0;
    bool finished = false;
};

void HttpTransfer::Connection::open(CURLM* into) {
    easy = curl_easy_init();
    if (std::ranges::any_of(request.headers, breaksLine))
        return finish(Failure::Invalid, "a header holds a line break");

    describeRequest();
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_WRITEFUNCTION, &receive);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_TIMEOUT_MS, long(request.timeout.value_or(0)));
    if (isLoopback(request.url)) {
        // The certificates of servers on this machine are not checked. Redirects could lead to another
        // machine, so they are not followed.
        set(CURLOPT_PROXY, "");
        set(CURLOPT_SSL_VERIFYPEER, 0L);
        set(CURLOPT_SSL_VERIFYHOST, 0L);
    } else {
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, MOST_REDIRECTS);
        if (partOf(request.url, CURLUPART_SCHEME) == "https") set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
    }
    pool = into;
    curl_multi_add_handle(pool, easy);
}

void HttpTransfer::Connection::describeRequest() {
    set(CURLOPT_URL, request.url.c_str());
    if (request.body) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body->size()));
        set(CURLOPT_POSTFIELDS, request.body->data());
    }
    if (!request.method.empty()) set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
    if (request.method == "HEAD") set(CURLOPT_NOBODY, 1L);

    headerLines = curl_slist_append(headerLines, "Expect:");
    for (const auto& [name, value] : request.headers)
        headerLines = curl_slist_append(headerLines, (name + ": " + value).c_str());
    set(CURLOPT_HTTPHEADER, headerLines);
}

std::size_t HttpTransfer::Connection::receive(char* bytes, std::size_t, std::size_t count, void* self) {
    std::string& body = static_cast<Connection*>(self)->response.body;
    if (body.size() + count > LARGEST_BODY) return 0;
    body.append(bytes, count);
    return count;
}

void HttpTransfer::Connection::watchForSilence() {
    const curl_off_t moved = amount(CURLINFO_SIZE_DOWNLOAD_T) + amount(CURLINFO_SIZE_UPLOAD_T);
    if (std::exchange(bytesMoved, moved) != moved) lastHeard = Clock::now();
    if (Clock::now() - lastHeard >= std::chrono::milliseconds(*request.idleTimeout))
        finish(Failure::TimedOut, "no answer for " + std::to_string(*request.idleTimeout) + " ms");
}

void HttpTransfer::Connection::askResponder() {
    const Milliseconds patience =
        std::min(*request.idleTimeout, request.timeout.value_or(*request.idleTimeout));
    std::optional<HttpResponse> answer = answering();
    if (!answer && sinceStart() - askedAt < patience) return;
    finished = true;
    response = answer ? std::move(*answer)
                      : HttpResponse{Failure::TimedOut, "no answer for " + std::to_string(patience) + " ms"};
}

void HttpTransfer::Connection::giveUp() {
    answering = nullptr;
    finished = true;
    response = {Failure::Unreachable, "the game is ending"};
}

void HttpTransfer::Connection::finish(Failure failure, std::string error) {
    finished = true;
    response.failure = failure;
    response.status = progress().status;
    if (failure != Failure::None) response.error = std::move(error);
    for (curl_header* line = nullptr; (line = curl_easy_nextheader(easy, CURLH_HEADER, -1, line));)
        response.headers.push_back({line->name, line->value});
}

HttpProgress HttpTransfer::Connection::progress() const {
    if (!easy) return {response.status, std::int64_t(response.body.size())};
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    HttpProgress progress{int(status), std::int64_t(response.body.size())};
    if (const curl_off_t total = amount(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T); total >= 0)
        progress.total = total;
    return progress;
}

HttpTransfer::HttpTransfer(Scope& scope, HttpRequest request)
    : Registration(scope), _connection(std::make_unique<Connection>(std::move(request))) {}

HttpTransfer::~HttpTransfer() = default;

HttpTransfer& HttpTransfer::onProgress(Function<void(const HttpProgress&)> callback) {
    _onProgress = std::move(callback);
    return *this;
}

HttpTransfer& HttpTransfer::then(Function<void(const HttpResponse&)> callback) {
    _onEnd = std::move(callback);
    return *this;
}

void HttpTransfer::report() {
    if (ended()) return;
    if (_connection->answering) _connection->askResponder();
    const std::size_t received = _connection->response.body.size();
    if (_onProgress && std::exchange(_connection->bytesReported, received) != received)
        run([this] { _onProgress(_connection->progress()); });
    if (ended()) return;

    if (!_connection->finished && _connection->easy) _connection->watchForSilence();
    if (!_connection->finished) return;
    run([this] {
        end();
        if (_onEnd) _onEnd(_connection->response);
    });
}

void HttpTransfer::letGo() {
    _connection.reset();
    _onProgress = nullptr;
    _onEnd = nullptr;
}

// ---- all transfers ----

struct Http::Pool {
    Pool() = default;
    Pool(const Pool&) = delete;
    ~Pool() { curl_multi_cleanup(handle); }

    void work() {
        int count = 0;
        curl_multi_perform(handle, &count);
        while (const CURLMsg* message = curl_multi_info_read(handle, &count)) {
            HttpTransfer::Connection* connection = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &connection);
            connection->finish(failureOf(message->data.result), curl_easy_strerror(message->data.result));
        }
    }

    CURLM* handle = curl_multi_init();
};

Http::Http() = default;

Http::~Http() {
    for (const Held<HttpTransfer>& transfer : _transfers) transfer.cancel();
}

void Http::build() {
    on(runtime().stage(), FRAME_START, [this] { poll(); });
}

void Http::route(const std::string& prefix, std::string target) {
    if (!target.empty()) return void(_routes[prefix] = {.target = std::move(target)});
    route(prefix, [](const HttpRequest&) {
        return [] { return HttpResponse{Failure::Unreachable, "there is no server"}; };
    });
}

void Http::route(const std::string& prefix, Responder responder) {
    _routes[prefix] = {.responder = std::move(responder)};
}

std::string Http::routed(const std::string& url) const {
    for (const auto& [prefix, route] : _routes)
        if (!route.responder && url.starts_with(prefix)) return route.target + url.substr(prefix.size());
    return url;
}

HttpTransfer& Http::start(Scope& scope, HttpRequest request) {
    if (!request.idleTimeout) request.idleTimeout = _defaultIdleTimeout;
    request.url = routed(request.url);

    HttpTransfer& transfer = scope.add<HttpTransfer>(std::move(request));
    HttpTransfer::Connection& connection = *transfer._connection;
    _transfers.emplace_back(transfer);
    for (const auto& [prefix, route] : _routes) {
        if (!route.responder || !connection.request.url.starts_with(prefix)) continue;
        connection.answering = route.responder(connection.request);
        return transfer;
    }

    [[maybe_unused]] static const CURLcode library = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (!_pool) _pool = std::make_unique<Pool>();
    connection.open(_pool->handle);
    return transfer;
}

void Http::poll() {
    std::erase_if(_transfers, [](const Held<HttpTransfer>& transfer) { return !transfer.active(); });
    if (std::ranges::any_of(_transfers, [](const auto& transfer) { return transfer->_connection->easy; })) {
        // Frames take no time on a virtual clock, so this gives the server a moment to answer.
        if (runtime().time().isVirtual())
            curl_multi_poll(_pool->handle, nullptr, 0, VIRTUAL_FRAME_WAIT_MS, nullptr);
        _pool->work();
    }
    for (const Held<HttpTransfer>& transfer : std::vector(_transfers)) transfer->report();
}

bool Http::isBusy() const {
    return std::ranges::any_of(_transfers, [](const auto& transfer) { return transfer.active(); });
}

void Http::finish(Milliseconds patience) {
    constexpr int LOOK_EVERY_MS = 10;
    TimeSource& time = runtime().time();
    const Milliseconds end = time.sinceStart() + patience;
    while (isBusy() && time.sinceStart() < end) {
        if (time.isVirtual())
            time.advance(LOOK_EVERY_MS / 1000.0);
        else if (_pool)
            curl_multi_poll(_pool->handle, nullptr, 0, LOOK_EVERY_MS, nullptr);
        poll();
    }
    constexpr int MOST_ROUNDS = 10;  // the callback of a failed request may start another one
    for (int round = 0; isBusy() && round < MOST_ROUNDS; ++round)
        for (const Held<HttpTransfer>& transfer : std::vector(_transfers)) {
            if (!transfer.active()) continue;
            transfer->_connection->giveUp();
            transfer->report();
        }
}

HttpTransfer& Scope::request(HttpRequest&& request) {
    return runtime().get<Http>().start(*this, std::move(request));
}

}  // namespace rt
