#include "server/Front.h"

#include "server/Service.h"

#include <microhttpd.h>
#include <netdb.h>
#include <poll.h>
#include <unistd.h>

namespace server {
namespace {

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

constexpr milliseconds BETWEEN_ASKINGS{1000};  // how often a long poll looks for news from other processes
constexpr milliseconds GATHERING{2}, LETTING_IN{5};
constexpr std::chrono::minutes AN_IDLE_TURN{1};
// These limits keep a turn short.
constexpr milliseconds FOR_QUESTIONS{50};
constexpr std::size_t MOST_ASKED_AGAIN = 16, MOST_ANSWERED_TOGETHER = 64, MOST_OF_ONE_PLAYER = 2;
constexpr std::size_t LARGEST_WAITING_BODY = 16 << 10;
constexpr std::size_t LARGEST_SENT = 8 * LARGEST_BODY;
constexpr unsigned STILL_LEAVING = 64;

bool hasLeft(MHD_Connection* connection) {
    pollfd socket{MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd,
                  POLLRDHUP, 0};
    return poll(&socket, 1, 0) > 0;
}

MHD_Result keepHeader(void* request, MHD_ValueKind, const char* name, const char* value) {
    std::string lower = name;
    for (char& letter : lower) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    static_cast<HttpRequest*>(request)->headers[lower] = value ? value : "";
    return MHD_YES;
}

MHD_Result keepParameter(void* request, MHD_ValueKind, const char* name, const char* value) {
    static_cast<HttpRequest*>(request)->query.emplace(name, value ? value : "");
    return MHD_YES;
}

}  // namespace

Milliseconds now() {
    return std::chrono::duration_cast<milliseconds>(std::chrono::system_clock::now().time_since_epoch())
        .count();
}

int listenOn(const std::string& address, int port) {
    const addrinfo wanted{.ai_flags = AI_PASSIVE, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    int listening = -1;
    if (getaddrinfo(address.c_str(), std::to_string(port).c_str(), &wanted, &found) == 0) {
        const int yes = 1;
        listening = socket(found->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
        setsockopt(listening, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        if (bind(listening, found->ai_addr, found->ai_addrlen) != 0 || listen(listening, SOMAXCONN) != 0)
            close(std::exchange(listening, -1));
        freeaddrinfo(found);
    }
    if (listening < 0) throw std::runtime_error("cannot listen on " + address + ":" + std::to_string(port));
    return listening;
}

struct Front::Caller {
    bool onlyReads() const { return request.method != "POST"; }
    std::string_view name() const {  // the id or key with which the caller identifies the player
        for (const char* header : {"x-gs-clientid", "x-gs-devicekey", "x-gs-deviceid"})
            if (const std::string_view name = request.header(header); !name.empty()) return name;
        return {};
    }
    // The kind of a request, and how many of that kind are answered in one turn. The limits keep saves
    // from waiting for slow requests: pictures, reports, questions about a leaderboard with thousands of
    // players, and saves that are larger than a game's.
    struct Kind {
        std::string_view name;
        std::size_t mostTogether;
    };
    Kind kind() const {
        if (onlyReads()) return {"picture", 16};
        if (name().empty()) return {"report", 32};
        for (const char* quick : {"/dsu", "/nop"})  // a save, or a sign of life
            if (request.path.ends_with(quick) && request.inflatedSize() <= LARGEST_QUICK_COPY)
                return {"save", MOST_ANSWERED_TOGETHER};
        return {"question", 32};
    }
    bool saves() const { return kind().name == "save"; }

    MHD_Connection* connection;
    Callers* list;
    Callers::iterator place;
    Clock::time_point since = Clock::now();  // when `step` last moved the caller
    HttpRequest request;
    std::size_t bodySize = 0;  // bytes received, including those that `takeBody` dropped
    std::optional<Response> answer;
    std::size_t bytesHeld = 0;
    Clock::time_point asked;
    std::int64_t changesKnown = 0;
};

// ---- callbacks of the library ----

struct Front::Callbacks {
    static Front& front(void* self) { return *static_cast<Front*>(self); }
    static Caller& callerOn(MHD_Connection* connection) {
        const auto* info = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_SOCKET_CONTEXT);
        return *static_cast<Caller*>(info->socket_context);
    }

    static void connection(void* self, MHD_Connection* connection, void** caller,
                           MHD_ConnectionNotificationCode code) {
        if (code == MHD_CONNECTION_NOTIFY_STARTED) return front(self).meet(connection, *caller);
        Caller& leaving = *static_cast<Caller*>(*caller);
        front(self).forgetRequest(leaving);
        leaving.list->erase(leaving.place);
    }

    static void* firstLine(void* self, const char*, MHD_Connection* connection) {
        front(self).step(callerOn(connection), front(self)._slow);
        return nullptr;
    }

    // Called for the head, for each piece of the body, for its end, and once there is a response.
    static MHD_Result request(void* self, MHD_Connection* connection, const char* path, const char* method,
                              const char*, const char* bytes, std::size_t* count, void**) {
        Caller& caller = callerOn(connection);
        if (caller.answer) return front(self).sendAnswer(caller) ? MHD_YES : MHD_NO;
        if (caller.request.method.empty()) return front(self).takeHead(caller, method, path), MHD_YES;
        if (*count > 0)
            return front(self).takeBody(caller, bytes, std::exchange(*count, 0)) ? MHD_YES : MHD_NO;
        MHD_suspend_connection(connection);
        caller.asked = Clock::now();
        front(self).step(caller, front(self)._asking);
        return MHD_YES;
    }

    static void completed(void* self, MHD_Connection* connection, void**, MHD_RequestTerminationCode) {
        front(self).forgetRequest(callerOn(connection));
    }
};

Front::Front(Server& server, int listeningSocket, Limits limits)
    : _server(server), _limits(limits),
      _daemon(MHD_start_daemon(MHD_USE_EPOLL | MHD_ALLOW_SUSPEND_RESUME, 0, nullptr, nullptr,
                               &Callbacks::request, this, MHD_OPTION_LISTEN_SOCKET, listeningSocket,
                               MHD_OPTION_CONNECTION_LIMIT, limits.callers + STILL_LEAVING,
                               MHD_OPTION_CONNECTION_MEMORY_LIMIT, limits.headBytes,
                               MHD_OPTION_NOTIFY_CONNECTION, &Callbacks::connection, this,
                               MHD_OPTION_URI_LOG_CALLBACK, &Callbacks::firstLine, this,
                               MHD_OPTION_NOTIFY_COMPLETED, &Callbacks::completed, this, MHD_OPTION_END)) {
    if (!_daemon) throw std::runtime_error("the server cannot listen");
}

Front::~Front() {
    for (Callers* suspended : {&_asking, &_waiting})
        for (Caller& caller : *suspended) MHD_resume_connection(caller.connection);
    MHD_stop_daemon(_daemon);
}

int Front::port() const {
    return MHD_get_daemon_info(_daemon, MHD_DAEMON_INFO_BIND_PORT)->port;
}

// ---- the steps of a request ----

void Front::meet(MHD_Connection* connection, void*& context) {
    Caller& caller = _slow.emplace_back(connection, &_slow);
    caller.place = std::prev(_slow.end());
    context = &caller;
    _hasMet = true;
    if (_slow.size() + _asking.size() + _waiting.size() > _limits.callers) dismiss(_slow.front());
}

void Front::takeHead(Caller& caller, const char* method, const char* path) {
    caller.request.method = method;
    caller.request.path = path + (*path == '/');
    MHD_get_connection_values(caller.connection, MHD_HEADER_KIND, &keepHeader, &caller.request);
    MHD_get_connection_values(caller.connection, MHD_GET_ARGUMENT_KIND, &keepParameter, &caller.request);
}

// Of a body that is too large, keeps one byte more than allowed, so that the server refuses the request.
// Reads and drops the rest, up to a limit, so that a sender who is still writing gets the refusal.
bool Front::takeBody(Caller& caller, const char* bytes, std::size_t count) {
    std::string& body = caller.request.body;
    const std::size_t kept = std::min(count, LARGEST_BODY + 1 - body.size());
    body.append(bytes, kept);
    hold(caller, kept);
    return (caller.bodySize += count) <= LARGEST_SENT;
}

bool Front::sendAnswer(Caller& caller) {
    Response& answer = *caller.answer;
    MHD_Response* response =
        MHD_create_response_from_buffer(answer.body.size(), answer.body.data(), MHD_RESPMEM_PERSISTENT);
    MHD_add_response_header(response, MHD_HTTP_HEADER_CONTENT_TYPE, answer.contentType.c_str());
    for (const auto& [name, value] : answer.headers)
        MHD_add_response_header(response, name.c_str(), value.c_str());
    const MHD_Result isQueued = MHD_queue_response(caller.connection, unsigned(answer.status), response);
    MHD_destroy_response(response);
    return isQueued == MHD_YES;
}

void Front::forgetRequest(Caller& caller) {
    _bytesHeld -= std::exchange(caller.bytesHeld, 0);
    caller.request = {};
    caller.bodySize = 0;
    caller.answer.reset();
    step(caller, *caller.list);
}

void Front::step(Caller& caller, Callers& into) {
    into.splice(into.end(), *caller.list, caller.place);
    caller.list = &into;
    caller.since = Clock::now();
}

void Front::hold(Caller& caller, std::size_t bytes) {
    caller.bytesHeld += bytes;
    _bytesHeld += bytes;
    const auto hasMoreThanHisShare = [share = _limits.bodyBytes / _limits.callers](const Caller& slow) {
        return slow.bytesHeld > share;
    };
    while (_bytesHeld > _limits.bodyBytes) {
        const auto slowest = std::ranges::find_if(_slow, hasMoreThanHisShare);
        if (slowest == _slow.end()) return;
        dismiss(*slowest);
    }
}

// The library notices the closed connection in its next turn, and then frees the caller.
void Front::dismiss(Caller& caller) {
    shutdown(MHD_get_connection_info(caller.connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd,
             SHUT_RDWR);
    _bytesHeld -= std::exchange(caller.bytesHeld, 0);
    step(caller, _slow);
}

// ---- a turn ----

void Front::turn(milliseconds longest) {
    MHD_run_wait(_daemon, int(std::min(longest, untilNextDuty()).count()));
    letAllIn();
    gather();
    while (!_slow.empty() && Clock::now() - _slow.front().since >= _limits.toFinish) dismiss(_slow.front());
    askAgainForNews();
    answer();
}

// The library accepts a few connections at a time, so in a rush the last ones would wait for seconds.
void Front::letAllIn() {
    const auto end = Clock::now() + LETTING_IN;
    while (std::exchange(_hasMet, false) && Clock::now() < end) MHD_run_wait(_daemon, 0);
}

// Waits a moment for callers that were answered together in the last turn, so that their next requests share
// one write to the disk again.
void Front::gather() {
    const auto end = Clock::now() + GATHERING;
    while (!_asking.empty() && _asking.size() < _answeredLast / 2 && Clock::now() < end)
        MHD_run_wait(_daemon, 1);
}

milliseconds Front::untilNextDuty() const {
    if (!_asking.empty() || (!_waiting.empty() && _waiting.front().changesKnown != _server.changes()))
        return {};
    auto next = Clock::now() + AN_IDLE_TURN;
    if (!_slow.empty()) next = std::min(next, _slow.front().since + _limits.toFinish);
    if (!_waiting.empty()) next = std::min(next, _waiting.front().since + BETWEEN_ASKINGS);
    return std::max(milliseconds(), std::chrono::ceil<milliseconds>(next - Clock::now()));
}

void Front::askAgainForNews() {
    for (std::size_t asked = 0; asked < MOST_ASKED_AGAIN && !_waiting.empty(); ++asked) {
        Caller& caller = _waiting.front();
        const auto now = Clock::now();
        const bool isCrowded = _waiting.size() > _limits.waiting;
        const bool mayHaveNews =
            caller.changesKnown != _server.changes() || now - caller.since >= BETWEEN_ASKINGS;
        if (!isCrowded && !mayHaveNews) return;
        caller.request.waited = isCrowded
                                    ? Call::LONG_POLL
                                    : std::chrono::duration_cast<milliseconds>(now - caller.asked).count();
        step(caller, _asking);
    }
}

// Drops requests for pictures whose caller has disconnected. Otherwise one caller could send them faster than
// we answer them. All other requests, such as saves, are carried out even then.
void Front::forgetThoseWhoHaveLeft() {
    for (auto next = _asking.begin(); next != _asking.end();) {
        Caller& caller = *next++;
        if (!caller.onlyReads() || !hasLeft(caller.connection)) continue;
        caller.answer = Response::error(410, "nobody hears this");
        step(caller, _slow);
        MHD_resume_connection(caller.connection);
    }
}

// Takes only a few requests of each player, however many connections that player uses.
std::vector<Front::Caller*> Front::nextToAnswer() {
    std::vector<Caller*> next;
    std::map<std::string_view, std::size_t> ofPlayer, ofKind;
    for (Caller& caller : _asking) {
        if (next.size() == MOST_ANSWERED_TOGETHER) break;
        const auto [kind, mostTogether] = caller.kind();
        const std::string_view player = caller.name();
        if (ofKind[kind] == mostTogether || (!player.empty() && ofPlayer[player] == MOST_OF_ONE_PLAYER))
            continue;
        ++ofPlayer[player], ++ofKind[kind];
        next.push_back(&caller);
    }
    return next;
}

// First answers the saves and sends their responses, since the other requests may take long.
void Front::answer() {
    forgetThoseWhoHaveLeft();
    std::vector<Caller*> callers = nextToAnswer();
    const auto others = std::ranges::stable_partition(callers, &Caller::saves);
    const std::span saves(callers.begin(), others.begin());
    _answeredLast = answer(saves, [](std::size_t) { return true; });
    if (!saves.empty()) MHD_run_wait(_daemon, 0);

    // Answers at least one of the other requests. When the time is up, the rest waits for the next turn.
    const auto end = Clock::now() + FOR_QUESTIONS;
    _answeredLast +=
        answer(others, [end](std::size_t answered) { return answered == 0 || Clock::now() < end; });
}

std::size_t Front::answer(std::span<Caller* const> callers,
                          const std::function<bool(std::size_t answered)>& mayGoOn) {
    if (callers.empty()) return 0;
    std::vector<const HttpRequest*> requests;
    for (const Caller* caller : callers) requests.push_back(&caller->request);
    std::vector<Response> answers = _server.handle(requests, now(), mayGoOn);
    for (std::size_t i = 0; i < answers.size(); ++i) {
        Caller& caller = *callers[i];
        caller.changesKnown = _server.changes();
        if (answers[i].later && caller.request.body.size() <= LARGEST_WAITING_BODY) {
            step(caller, _waiting);
            continue;
        }
        caller.answer =
            answers[i].later ? Response::error(413, "too much to wait with") : std::move(answers[i]);
        step(caller, _slow);
        hold(caller, caller.answer->body.size());
        MHD_resume_connection(caller.connection);
    }
    return answers.size();
}

}  // namespace server
