// The chat of each clan, for its members only. The sender is identified by the client id, not by the
// message's content.
//
// A session's id ends with the number of the last message that the game has received, and each response with
// news contains the next id. So a game that missed a response continues from the same message.
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "server/services/Clans.h"
#include "server/services/Profiles.h"

namespace server {
namespace {

constexpr Table SESSIONS{"chatSessions"};  // owner: the player; {id, topic}

constexpr int UNKNOWN_SESSION = 9, BAD_CLAN_OR_USER = 10;
constexpr int FOR_PLAYERS[] = {1, 2, 3, 18};  // kinds of message for texts and gifts; all others are notices

struct ChatError {
    int code;
    const char* text;
};

std::int64_t lastIn(Call& call, const std::string& clan) {
    const std::string last = call[CHAT].latestKey(clan);
    return last.empty() ? -1 : Value(last).toInt64();
}

void add(Call& call, const std::string& clan, const Value& message) {
    call[CHAT].put(clan, std::to_string(lastIn(call, clan) + 1), message);
    call[CHAT].keepLatest(clan, Call::LIST);
}

class Session {
public:
    static Session begin(Call& call) {
        const Session session{call, call.newId(), call.text("d"), call.params["l"].toInt(-1)};
        session.checkClan();
        call[SESSIONS].put(call.player(), Value::object({{"id", session._id}, {"topic", session.topic}}));
        return session;
    }
    static Session find(Call& call) {
        const auto given = rt::StringUtil::split(call.request.header("x-gs-sessionid"), '.');
        const Value kept = call[SESSIONS].get(call.player());
        if (given.size() != 2 || !kept.isObject() || Value(given[0]).toInt64() != kept["id"].toInt64())
            throw ChatError{UNKNOWN_SESSION, "unknown session"};
        return {call, kept["id"].toInt64(), kept["topic"].toString(), Value(given[1]).toInt()};
    }
    void checkClan() const {
        if (!isInClan(_call, topic)) throw ChatError{BAD_CLAN_OR_USER, "that is not the player's clan"};
    }

    // The messages from number `first` on, with the number of the last one.
    Value messages(std::int64_t first, std::int64_t count) const {
        Value answer = Value::object({{"m", Value::array()}, {"l", last}, {"r", "c"}});
        Value found = Value::array();
        const Value kept = _call[CHAT].all(topic);
        for (const auto& [key, message] : kept.members()) {
            const std::int64_t number = Value(key).toInt64();
            if (number < first || number - first >= count) continue;
            found.add(message);
            answer.set("l", number);
        }
        return answer.set("m", found);
    }
    Value news() const { return messages(last + 1, INT32_MAX); }
    bool hasNews() const { return lastIn(_call, topic) > last; }
    Response tell(const Value& news) const {
        Response response = Response::json(news);
        response.headers["X-GS-SessionId"] =
            std::to_string(_id).append(".").append(std::to_string(news["l"].toInt64(last)));
        return response;
    }

    const std::string topic;
    const std::int64_t last;

private:
    Session(Call& call, std::int64_t id, std::string topic, int last)
        : topic(std::move(topic)), last(std::max(last, -1)), _call(call), _id(id) {}

    Call& _call;
    const std::int64_t _id;
};

struct ChatRoute : Route {
    ChatRoute(std::string_view path, Response (*answer)(Call&))
        : Route("POST", path, [answer](Call& call) {
              try {
                  call.params = call.bodyAsJson();
                  return answer(call);
              } catch (const ChatError& error) {
                  return Response::json(Value::object({{"e", error.text}, {"c", error.code}}), 400);
              }
          }) {}
};

const ChatRoute CONNECT("chat/connect", [](Call& call) {
    const Session session = Session::begin(call);
    return session.tell(session.news());
});

const ChatRoute POLL("chat/poll", [](Call& call) {
    const Session session = Session::find(call);
    session.checkClan();
    return session.hasNews() ? session.tell(session.news())
                             : call.later(Response::json(Value::object({{"r", "c"}})));
});

const ChatRoute GET("chat/get", [](Call& call) {
    const Session session = Session::find(call);
    session.checkClan();
    return Response::json(session.messages(std::max(call.params["i"].toInt(), 0), call.params["c"].toInt()));
});

const ChatRoute DISCONNECT("chat/disconnect", [](Call& call) {
    Session::find(call);
    call[SESSIONS].erase(call.player());
    return Response::json(Value::object());
});

// A game repeats a message until it is accepted. So none is refused: a repeated message, or one that players
// may not send, is dropped, and one that is too long is cut.
const ChatRoute SEND("chat/send", [](Call& call) {
    const Session session = Session::find(call);
    session.checkClan();
    const std::string self = Call::aliasOf(call.player());
    const auto all = call.params["m"].elements();
    const Value kept = call[CHAT].all(session.topic);
    std::vector<Value> known;
    for (const auto& [key, message] : kept.members()) known.push_back(message);
    for (const Value& given : all.last(std::min(all.size(), Call::LIST))) {
        if (!std::ranges::count(FOR_PLAYERS, given["t"].toInt())) continue;
        Value message = Value::object({{"ts", given["ts"].toDouble()},
                                       {"t", given["t"].toInt()},
                                       {"s", self},
                                       {"n", call[PROFILES].get(call.player())["n"].toString()},
                                       {"d", upTo(Call::TEXT, given["d"].text())},
                                       {"b", upTo(Call::TEXT, given["b"].text())}});
        for (const char* optional : {"i", "r", "ut"})
            if (given[optional].isText()) message.set(optional, upTo(Call::NAME, given[optional].text()));
        if (given["ud"].isObject() && rt::toJson(given["ud"]).size() <= Call::TEXT)
            message.set("ud", given["ud"]);

        if (std::ranges::count(known, message)) continue;
        add(call, session.topic, message);
        known.push_back(message);
    }
    return Response::json(Value::object({{"r", "c"}}));
});

}  // namespace

void sayInChat(Call& call, const std::string& clan, Notice notice, const std::string& user) {
    add(call, clan,
        Value::object({{"ts", call.now},
                       {"t", int(notice)},
                       {"s", Call::aliasOf(call.player())},
                       {"n", call[PROFILES].get(call.player())["n"].toString()},
                       {"d", clan},
                       {"b", ""},
                       {"u", user}}));
}

}  // namespace server
