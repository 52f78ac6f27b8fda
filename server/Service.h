// A service is one file in services/, which registers what it answers and the tables that it keeps:
//
//     const Table NOTES{"notes"};
//     const Operation WRITE_NOTE("note.write", [](Call& call) {
//         call[NOTES].put(call.player(), call.text("title", Call::NAME), call.text("body"));
//         return Value::object();
//     });
//
// A request may arrive twice, so every write must bear being repeated. Who calls is known from the client id
// alone, never from a parameter; that id is a secret, and other players see the social id or the alias.
// `call.player()` names the player in our tables, and is not to leave them either.
#pragma once
#include "data/ClassRegistry.h"
#include "server/Content.h"
#include "server/Database.h"
#include "server/Http.h"

namespace server {

using rt::Value;

// Thrown by an operation to answer with that error. Nothing that it wrote stays.
struct Refusal {
    int code;
    std::string text;
};

constexpr Table PLAYERS{"players"};       // owner: the player
constexpr Table CLIENT_IDS{"clientIds"};  // owner: a client id that a device's key has made; the player
constexpr Table SOCIAL_IDS{"socialIds"};  // owner: a social id or an alias; its value is the player
constexpr Table ACCOUNTS{"accounts"};     // owner: the player; see Accounts.cpp
constexpr Table PUSHED{"pushed"};         // owner: the player; key: the event's number
constexpr Table LOG{"log"};

// The server that a game starts for itself hears every user of the machine, and is for its owner alone. This
// document then names the file with the owner's key, which the game may draw only after that.
constexpr const char* OWNERS_KEY = "ownersKey";

// One request or command, inside its transaction.
class Call {
public:
    static constexpr std::size_t NAME = 40, TEXT = 1000, LIST = 100;  // the longest
    static constexpr Milliseconds LONG_POLL = 8000;

    Call(Database& database, Content& content, const HttpRequest& request, Milliseconds now)
        : request(request), content(content), now(now), _database(database) {}

    const HttpRequest& request;
    Content& content;
    const Milliseconds now;
    std::vector<std::string> pathParts;  // what stood in the places of a route's "*"
    Value params;
    Value beside;  // members for the answer, next to an operation's result

    Records operator[](Table table) { return {_database, table}; }

    // Parameters. One that is too long, or of another kind, is rejected; one that is missing is empty.
    std::string text(std::string_view name, std::size_t longest = TEXT) const;
    std::span<const Value> list(std::string_view name) const;
    std::string body() const;  // inflated
    Value bodyAsJson() const;  // an object, or the request is rejected
    Value bodyAsForm() const;  // its fields, decoded

    const std::string& player();  // rejects a caller who is not known and brings no credentials
    const std::string& clientId() { return player(), _clientId; }  // the caller's, for his own eyes
    std::string playerInPath(std::size_t part) const;  // by his client id, or the request is rejected
    Value profileOf(const std::string& player) const { return Records(_database, PLAYERS).get(player); }
    void remember(std::string_view key, Value);  // in the caller's record
    std::string socialId() { return profileOf(player())["socialId"].toString(); }
    // An id belongs to whoever first brings it, an account's to who is logged in there; an empty one
    // disconnects. Nobody gets more than LIST.
    bool connect(const std::string& socialId);
    std::string playerKnownAs(std::string_view publicId) {
        return (*this)[SOCIAL_IDS].get(publicId).toString();
    }
    static std::string aliasOf(std::string_view player);
    // For commands: by a social id or an alias, or it throws std::invalid_argument.
    std::string playerNamed(const std::string& publicId);

    std::int64_t newId();  // it rises, also across a lost file
    void push(const std::string& player, std::string_view type, Value data);

    Response later(Response ifTooLong) const {
        return request.waited < LONG_POLL ? Response{.later = true} : ifTooLong;
    }

    // A Refusal is undone and becomes the result.
    Value attempt(const std::function<Value(Call&)>& operation);

private:
    void identify();
    bool mayBegin(std::string_view deviceKey);
    void beginPlayer(const std::string& name);
    bool isPlayerOf(const std::string& clientId);                 // then that is who calls
    std::string playerWithClientId(const std::string& id) const;  // empty for nobody's
    bool mayBe(std::string_view socialId);                        // the caller

    Database& _database;
    std::string _player, _clientId;
};

// ---- what a service registers ----

using Operations = rt::ClassRegistry<Value(Call&), struct OperationFamily>;
using Operation = Operations::Entry;  // by its name in "aOp"; answers its result

using Requests = rt::ClassRegistry<Value(Call&), struct RequestFamily>;
using Request = Requests::Entry;  // by its name below gs/<game>/; answers the whole reply but its envelope

using ConfigParts = rt::ClassRegistry<Value(Call&), struct ConfigFamily>;
// Answers its share of the games' configuration. Its name begins with a number: the lowest has the last word.
using ConfigPart = ConfigParts::Entry;

using Routes = rt::ClassRegistry<Response(Call&)>;
struct Route : Routes::Entry {  // in the path, "*" is any one part and a last "**" all the rest
    Route(std::string method, std::string_view path, Routes::Factory answer)
        : Entry(method.append(" ").append(path), std::move(answer)) {}
};

// For whoever runs the server, never over HTTP. It answers what to print, or throws std::invalid_argument.
using Words = std::span<const std::string>;
using Commands = rt::ClassRegistry<std::string(Call&, Words)>;
using Command = Commands::Entry;
std::string lineByLine(const Value& rows);  // as JSON, for whoever looks for a word in it

std::string upTo(std::size_t most, std::string_view text);  // bytes, without half a letter at the end

}  // namespace server
