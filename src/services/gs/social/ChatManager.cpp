#include "services/gs/social/ChatManager.h"

#include "data/formats/Json.h"
#include "runtime/net/Http.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/Utils.h"

namespace game::gs {
namespace {

using rt::Value;

constexpr Logger LOG = getLogger("com.vantor.gs.chat.DefaultChatManager");
const Injectable<DefaultChatManager, Environment, Configuration, SystemServices, DisplayManager, DeviceOnly,
                 Backend, StateManager, HttpManager>
    CLASS{LOG.name()};

constexpr std::string_view SESSION_HEADER = "x-gs-sessionid";
constexpr int OK = 200;

std::string gameIdIn(const Value& descriptor) {
    const Value &own = descriptor["chat"]["gameId"], &general = descriptor["gameId"];
    if (!own.toBool() && !general.toBool()) throw APIError("Missing gameId in API descriptor");
    return (own.toBool() ? own : general).toString();
}

}  // namespace

// ---- message records ----

const rt::FieldList& ChatMessage::fields() {
    static const rt::FieldList list{
        {"ts", &ChatMessage::timestamp}, {"t", &ChatMessage::tag},      {"s", &ChatMessage::source},
        {"n", &ChatMessage::name},       {"d", &ChatMessage::dest},     {"b", &ChatMessage::body},
        {"i", &ChatMessage::item},       {"r", &ChatMessage::request},  {"ut", &ChatMessage::userTag},
        {"u", &ChatMessage::user},       {"ud", &ChatMessage::userData}};
    return list;
}

Value ChatMessage::asJSONValue() const {
    Value map = rt::writeRecord(*this);
    for (const char* optional : {"i", "r", "ut", "u", "ud"})
        if (!map[optional].toBool()) map.remove(optional);
    return map;
}

// ---- the start ----

DefaultChatManager::DefaultChatManager(Environment& environment, Configuration& configuration,
                                       SystemServices& system, DisplayManager& display,
                                       DeviceOnlyPersistence& persistence, Backend& backend,
                                       StateManager& state, HttpManager& http)
    : _configuration(configuration), _system(system), _display(display), _persistence(persistence),
      _backend(backend), _state(state), _http(http),
      _startupUrl(environment.startupInfo()["chat"]["url"].toString()),
      _gameId(gameIdIn(environment.startupInfo())), _backOff(system) {}

void DefaultChatManager::build() {
    EventDispatcher::build();
    findUrl();
    on(_configuration, rt::CHANGE, [this] { findUrl(); });
    _handle = _persistence.registerObject(*this);
    _sessionHeaders.set("X-GS-GameId", _gameId);
}

void DefaultChatManager::findUrl() {
    const std::string_view configured = _configuration.data()["__gs"]["chat"]["url"].text();
    _url = !configured.empty() ? configured : !_startupUrl.empty() ? _startupUrl : "http://localhost:8008/";
    if (!_url.ends_with('/')) _url += '/';
    LOG.debug("Chat URL: %s", _url);
}

// Messages that were being sent when the program ended are sent again.
void DefaultChatManager::recover(std::string_view, int, const Value& blob) {
    _failedMessages = blob["failedMessages"].isObject() ? blob["failedMessages"] : Value::object();
    for (const auto& [topic, messages] : blob["pendingMessages"].members())
        append(_failedMessages, topic, messages);
}

Value DefaultChatManager::persist(std::string_view) {
    return Value::object({{"pendingMessages", _pendingMessages}, {"failedMessages", _failedMessages}});
}

void DefaultChatManager::append(Value& lists, const std::string& topic, const Value& messages) {
    Value list = lists[topic].isArray() ? lists[topic] : Value::array();
    for (const Value& message : messages.elements()) list.add(message);
    while (list.size() > MOST_UNSENT) list.removeElement(0);
    lists.set(topic, list.empty() ? Value() : list);
}

void DefaultChatManager::takeOut(Value& lists, const std::string& topic, const Value& messages) {
    Value list = lists[topic];
    for (const Value& message : messages.elements()) {
        const auto all = list.elements();
        if (const auto found = std::ranges::find(all, message); found != all.end())
            list.removeElement(std::size_t(found - all.begin()));
    }
    lists.set(topic, list.empty() ? Value() : list);
}

// ---- the connection ----

std::string DefaultChatManager::currentUserId(bool isSocialConnected) const {
    const std::string social = isSocialConnected ? _state.socialId() : "";
    return social.empty() ? _backend.clientId() : social;
}

bool DefaultChatManager::connect(const std::string& topic, int lastMessage) {
    if (isConnected()) return false;
    _userId = currentUserId(true);
    _sessionHeaders.set("X-GS-UserId", _userId);
    _whileConnected.end();
    _whileConnected.on(_state, GSStateEvent::CHANGE,
                       [this](const GSStateEvent& event) { onStateChange(event); });
    _connectedTopic = topic;
    _lastMessage = lastMessage;
    ++_connection;
    request(CONNECT, Value::object({{"d", topic}, {"l", lastMessage}}));
    return true;
}

void DefaultChatManager::onStateChange(const GSStateEvent& event) {
    const std::string id = currentUserId(event.isSocialConnected);
    if (id != _userId) disconnect();
    _userId = id;
}

void DefaultChatManager::disconnect() {
    if (!isConnected()) return;
    request(DISCONNECT, Value::object());
    endSession();
}

// Responses that arrive later belong to the old connection: they bring no messages and start no poll.
void DefaultChatManager::endSession() {
    ++_connection;
    _polling = false;
    _whileConnected.end();
    _retryTimer.cancel();
    _sessionId.clear();
    _sessionHeaders.remove("X-GS-SessionId");
    _backOff.reset();
    EventDispatcher::send(ChatEvent::DISCONNECTED);
}

// ---- messages ----

ChatMessage DefaultChatManager::createMessage(int tag, const std::string& body, const std::string& userTag,
                                              const Value& userData) const {
    return {.timestamp = double(_system.epochMilliseconds()),
            .tag = tag,
            .source = _userId,
            .name = _display.displayName(),
            .dest = _gameId + "." + _connectedTopic,
            .body = body,
            .userTag = userTag,
            .userData = userData};
}

void DefaultChatManager::send(const ChatMessage& message) {
    if (!_connectedTopic.empty()) post(Value::array({message.asJSONValue()}));
}

void DefaultChatManager::requestGift(const std::string& itemId, const std::string& requestId) {
    ChatMessage message = createMessage(ChatMessage::GIFT_REQUEST, "");
    message.item = itemId;
    message.request = requestId;
    send(message);
}

void DefaultChatManager::getMessages(int start, int count) {
    if (!_connectedTopic.empty()) request(GET, Value::object({{"i", start}, {"c", count}}));
}

void DefaultChatManager::post(Value messages) {
    append(_pendingMessages, _connectedTopic, messages);
    _persistence.persist(*this);
    request(SEND, Value::object({{"m", messages}}));
}

// Starts a poll, and sends the failed messages again. The responses to other requests call this, too, so it
// starts no second poll while one is running.
void DefaultChatManager::poll() {
    if (!std::exchange(_polling, true)) request(POLL, Value::object());
    const Value failed = _failedMessages[_connectedTopic];
    if (failed.empty()) return;
    _failedMessages.remove(_connectedTopic);
    post(failed);
}

void DefaultChatManager::retryLater() {
    _retryTimer.cancel();
    _retryTimer = afterMs(_backOff.nextBackOff(), [this] { poll(); });
}

// ---- requests ----

void DefaultChatManager::request(Kind kind, Value body) {
    constexpr const char* PATHS[] = {"", "connect", "disconnect", "send", "get", "poll"};
    _retryTimer.cancel();
    const Request request{kind, _connectedTopic, body["m"], _connection};
    // The headers contain the client's id, which is secret.
    if (!_url.starts_with("https://") && !rt::isLoopback(_url)) {
        afterMs(0, [this, request] {
            onFailure(request, {.message = "Security Error",
                                .kind = HttpError::Kind::SecurityHttpError,
                                .eventText = "plain http is for this machine only"});
        });
        return;
    }
    // The response to a poll is ignored once its session has ended.
    rt::Scope& listening = kind == POLL ? _whileConnected : scope();
    _http.load({.url = _url + PATHS[kind],
                .body = rt::toJson(body.set("t", int(kind))),
                .method = "POST",
                .headers = Value(_sessionHeaders).set("X-GS-ClientId", _backend.clientId()),
                .timeout = kind == POLL ? LONG_POLL_IDLE_TIMEOUT : 0,
                .successCallback = listening.guarded(
                    [this, request](const BasicHttpResponse& answer) { onSuccess(request, answer); }),
                .errorCallback = listening.guarded(
                    [this, request](const HttpError& error) { onFailure(request, error); })});
}

void DefaultChatManager::onSuccess(const Request& request, const BasicHttpResponse& answer) {
    const std::optional<Value> parsed = rt::tryParseJson(answer.body);
    const bool isCurrent = request.connection == _connection;
    if (!parsed)
        LOG.info("Bad response from server: Couldn't parse as JSON '%s'", answer.body.substr(0, 150));
    if (answer.code != OK) return onRefusal(request, answer.code, parsed.value_or(Value()));
    if (!parsed) return handleError(request, "Bad response JSON from chat server", ChatError::BAD_JSON);
    if (request.kind == POLL) _polling = false;

    const Value& body = *parsed;
    Value session = answer.headers[SESSION_HEADER];
    if (answer.headers.empty())
        for (const auto& [name, value] : body["_h"].members())
            if (StringUtils::toLowerCase(name) == SESSION_HEADER) session = value;
    if (isCurrent && request.kind != DISCONNECT && !session.text().empty() && session != _sessionId &&
        isHeaderText(session.text())) {
        _sessionId = session.text();
        _sessionHeaders.set("X-GS-SessionId", _sessionId);
    }

    if (request.kind == SEND) {
        takeOut(_pendingMessages, request.topic, request.messages);
        _persistence.persist(*this);
    }
    if (!isCurrent) return;
    if (body["m"].isArray()) {
        ChatEvent event{.lastMessage = body["l"].toInt()};
        for (const Value& message : body["m"].elements())
            if (message.isObject()) event.messages.push_back(rt::readRecord<ChatMessage>(message));
        EventDispatcher::send(ChatEvent::RECEIVED, event);
        if (body["l"].isNumber()) _lastMessage = std::max(_lastMessage, event.lastMessage);
    }
    const bool goesOn = body["r"] == "c" || body["r"] == "x";
    if (!isConnected() || !goesOn || request.connection != _connection) return;
    _backOff.reset();
    poll();
}

void DefaultChatManager::onRefusal(const Request& request, int status, const Value& body) {
    const std::string reason = body["e"].toString("Unknown");
    LOG.info("Chat server error: %s - %s", status, reason);
    const int code = body["c"].toInt();
    handleError(request, sprintf("%s - %s", status, reason), code != 0 ? code : ChatError::HTTP_ERROR);
}

void DefaultChatManager::onFailure(const Request& request, const HttpError& error) {
    if (error.kind == HttpError::Kind::SecurityHttpError)
        return handleError(request, sprintf("%s - %s", error.code, error.eventText),
                           ChatError::SECURITY_ERROR);
    if (error.kind == HttpError::Kind::IOHttpError)
        return handleError(request,
                           error.code == 0 ? sprintf("Server unreachable (%s)", error.eventText)
                                           : sprintf("HTTP %s: %s", error.code, error.eventText),
                           ChatError::IO_ERROR);
    if (error.code != 0)
        return onRefusal(request, error.code, rt::tryParseJson(error.body).value_or(Value()));
    handleError(request, error.message, ChatError::IO_ERROR);
}

void DefaultChatManager::handleError(const Request& request, const std::string& text, int code) {
    const bool isCurrent = request.connection == _connection;
    if (request.kind == POLL) _polling = false;
    if (isConnected() && isCurrent && request.kind != DISCONNECT) {
        if (code == ChatError::UNKNOWN_SESSION) {
            endSession();
        } else if (code == ChatError::BAD_JSON || code == ChatError::BAD_CLAN_OR_USER) {
            disconnect();
        } else {
            if (request.kind == SEND) {
                takeOut(_pendingMessages, request.topic, request.messages);
                append(_failedMessages, request.topic, request.messages);
                _persistence.persist(*this);
            }
            if (request.kind == SEND || !_polling) retryLater();
        }
    }
    EventDispatcher::send(ChatEvent::ERROR, {.error = text, .errorCode = code});
}

}  // namespace game::gs
