// The player's connection to one topic of the chat service
//
// Messages are received by long polling: each response starts the next poll, and the service replies only
// when there is something new. The player's own messages are kept on the device until the service has
// confirmed them. After a failure they are sent again with the next poll, after a restart with the next
// connection.
#pragma once
#include "services/gs/live/Configuration.h"
#include "services/gs/net/Backend.h"
#include "services/gs/net/ExponentialBackOff.h"
#include "services/gs/net/HttpManager.h"
#include "services/gs/social/ChatMessage.h"
#include "services/gs/social/DisplayManager.h"

namespace game::gs {

namespace ChatError {
enum : int {
    NONE,
    ERROR,
    HTTP_ERROR,
    IO_ERROR,
    SECURITY_ERROR,
    BAD_JSON,  // the service sends the codes from here on
    INTERNAL_ERROR,
    BAD_REQUEST,
    BAD_SESSION,
    UNKNOWN_SESSION,
    BAD_CLAN_OR_USER
};
}

struct ChatEvent {
    static constexpr rt::Message<ChatEvent> RECEIVED{"gsChatReceived"};  // messages, lastMessage
    static constexpr rt::Message<> DISCONNECTED{"gsChatDisconnected"};
    static constexpr rt::Message<ChatEvent> ERROR{"gsChatError"};  // error, errorCode

    std::vector<ChatMessage> messages;
    int lastMessage = 0;
    std::string error;
    int errorCode = ChatError::NONE;
};

class DefaultChatManager : public rt::EventDispatcher, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.chat.ChatManager";
    static constexpr rt::Milliseconds LONG_POLL_IDLE_TIMEOUT = 90'000;
    static constexpr std::size_t MOST_UNSENT = 100;  // for each topic; beyond that, the oldest are dropped

    DefaultChatManager(Environment&, Configuration&, SystemServices&, DisplayManager&, DeviceOnlyPersistence&,
                       Backend&, StateManager&, HttpManager&);

    bool connect(const std::string& topic, int lastMessage = -1);  // false if it is already connected
    bool isConnected() const { return !_sessionId.empty(); }
    int getLastMessage() const { return _lastMessage; }
    void disconnect();

    // These functions use the topic of the last `connect`. Before the first one, nothing is sent.
    ChatMessage createMessage(int tag, const std::string& body, const std::string& userTag = {},
                              const rt::Value& userData = {}) const;
    void send(const ChatMessage&);
    void getMessages(int start, int count);  // they arrive with RECEIVED
    void requestGift(const std::string& itemId, const std::string& requestId);

protected:
    void build() override;

private:
    using Value = rt::Value;
    enum Kind : int { CONNECT = 1, DISCONNECT, SEND, GET, POLL };
    struct Request {
        Kind kind;
        std::string topic;
        Value messages;  // only for SEND
        int connection;  // the value of _connection when it was sent
    };

    std::string_view defaultKey() const override { return "com.vantor.gs.chat.DefaultChatManager"; }
    int persistableVersion() const override { return 1; }
    void recover(std::string_view, int, const Value& blob) override;
    Value persist(std::string_view) override;

    void findUrl();
    std::string currentUserId(bool isSocialConnected) const;
    void onStateChange(const GSStateEvent&);

    void request(Kind, Value body);
    void post(Value messages);
    void poll();
    void retryLater();
    void endSession();

    void onSuccess(const Request&, const BasicHttpResponse&);
    void onFailure(const Request&, const HttpError&);
    void onRefusal(const Request&, int status, const Value& body);
    void handleError(const Request&, const std::string& text, int code);

    static void append(Value& lists, const std::string& topic, const Value& messages);
    static void takeOut(Value& lists, const std::string& topic, const Value& messages);

    Configuration& _configuration;
    SystemServices& _system;
    DisplayManager& _display;
    DeviceOnlyPersistence& _persistence;
    Backend& _backend;
    StateManager& _state;
    HttpManager& _http;
    const std::string _startupUrl, _gameId;
    PersistenceHandle _handle;
    rt::Scope _whileConnected{*this};

    std::string _url, _userId, _connectedTopic, _sessionId;
    int _lastMessage = -1;
    int _connection = 0;
    bool _polling = false;
    rt::Handle _retryTimer;
    ExponentialBackOff _backOff;
    Value _sessionHeaders = Value::object();
    Value _pendingMessages = Value::object(), _failedMessages = Value::object();  // topic -> [message]
};
using ChatManager = DefaultChatManager;

}  // namespace game::gs
