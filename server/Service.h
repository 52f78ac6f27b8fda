// A service is one file in services/, which registers its operations and its tables:
//
//     const Table NOTES{"notes"};
//     const Operation WRITE_NOTE("note.write", [](Call& call) {
//         call[NOTES].put(call.player(), call.text("title", Call::NAME), call.text("body"));
//         return Value::object();
//     });
//
// A request may arrive twice, so every write must be idempotent. The caller is identified by the client id or
// by credentials, never by a parameter. The client id is secret: others see the social id or the alias.
// `call.player()` names the player in our tables, and must not be sent out either.
#pragma once
#include "data/ClassRegistry.h"
#include "server/Content.h"
#include "server/Database.h"
#include "server/Http.h"

namespace server {

using rt::Value;

// Thrown by an operation to respond with that error. Everything that it wrote is rolled back.
struct Refusal {
    int code;
    std::string text;
};

constexpr Table PLAYERS{"players"};       // owner: the player
constexpr Table CLIENT_IDS{"clientIds"};  // owner: a client id made from a device's key; value: the player
constexpr Table SOCIAL_IDS{"socialIds"};  // owner: a social id or an alias; its value is the player
constexpr Table ACCOUNTS{"accounts"};     // owner: the player; see Accounts.cpp
constexpr Table PUSHED{"pushed"};         // owner: the player; key: the number of a message from `push`
constexpr Table LOG{"log"};

// The name of a document that exists only if a game has started this server. It contains the path of a file
// with the key of the game's device. Every user of the machine can reach the server, but it accepts new
// players only with this key, and none before the game has written the file.
constexpr const char* OWNERS_KEY = "ownersKey";

// One request or command, inside its transaction.
class Call {
public:
    static constexpr std::size_t NAME = 40, TEXT = 1000, LIST = 100;  // maximum lengths
    static constexpr Milliseconds LONG_POLL = 8000;

    Call(Database& database, Content& content, const HttpRequest& request, Milliseconds now)
        : request(request), content(content), now(now), _database(database) {}

    const HttpRequest& request;
    Content& content;
    const Milliseconds now;
    std::vector<std::string> pathParts;  // the parts that matched a route's "*"
    Value params;
    Value beside;  // members of the response, next to an operation's result

    Records operator[](Table table) { return {_database, table}; }

    // Parameters. One that is too long, or of the wrong type, is rejected; a missing one is empty.
    std::string text(std::string_view name, std::size_t longest = TEXT) const;
    std::span<const Value> list(std::string_view name) const;
    std::string body() const;  // inflated
    Value bodyAsJson() const;  // an object, or the request is rejected
    Value bodyAsForm() const;  // its fields, decoded

    const std::string& player();  // rejects a caller who is not known and brings no credentials
    const std::string& clientId() { return player(), _clientId; }  // secret: only for the caller
    // The player whose client id is `pathParts[part]`. An unknown client id is rejected.
    std::string playerInPath(std::size_t part) const;
    Value profileOf(const std::string& player) const { return Records(_database, PLAYERS).get(player); }
    void remember(std::string_view key, Value);  // writes to the caller's record
    std::string socialId() { return profileOf(player())["socialId"].toString(); }
    // Changes the player's social id. If the new one is empty or refused, the player has none afterwards, and
    // the result is false. An id belongs to the first player who connects it, even after that player has
    // changed to another one. Each player can connect at most LIST different ids. The id of an e-mail account
    // is refused unless the player is logged in to that account.
    bool connect(const std::string& socialId);
    std::string playerKnownAs(std::string_view publicId) {
        return (*this)[SOCIAL_IDS].get(publicId).toString();
    }
    static std::string aliasOf(std::string_view player);
    // For commands. `publicId` is a social id or an alias; an unknown one throws std::invalid_argument.
    std::string playerNamed(const std::string& publicId);

    std::int64_t newId();  // higher than all earlier ids, even if the database was lost
    void push(const std::string& player, std::string_view type, Value data);

    Response later(Response ifTooLong) const {
        return request.waited < LONG_POLL ? Response{.later = true} : ifTooLong;
    }

    // A Refusal rolls back what the operation wrote, and becomes the result.
    Value attempt(const std::function<Value(Call&)>& operation);

private:
    void identify();
    bool mayBegin(std::string_view deviceKey);
    void beginPlayer(const std::string& name);
    bool isPlayerOf(const std::string& clientId);                 // if so, sets the caller
    std::string playerWithClientId(const std::string& id) const;  // empty if unknown
    bool mayBe(std::string_view socialId);                        // true if the caller may use it

    Database& _database;
    std::string _player, _clientId;
};

// ---- what a service registers ----

// Functions by name.
template <class Signature, class Family = void> struct Functions : rt::ClassRegistry<Signature, Family> {
    static constexpr auto run = &rt::ClassRegistry<Signature, Family>::create;
};

using Operations = Functions<Value(Call&), struct OperationFamily>;
using Operation = Operations::Entry;  // carries out "aOp" requests with this name; returns the result

using Requests = Functions<Value(Call&), struct RequestFamily>;
using Request = Requests::Entry;  // answers gs/<game>/<its name>; returns the reply without its envelope

using ConfigParts = Functions<Value(Call&), struct ConfigFamily>;
// Returns a part of the games' configuration. The part's name begins with a number: if two parts set the same
// value, the one with the lower number wins.
using ConfigPart = ConfigParts::Entry;

using Routes = Functions<Response(Call&)>;
struct Route : Routes::Entry {  // in the path, "*" is any one part and a last "**" all remaining parts
    Route(std::string method, std::string_view path, Routes::Factory answer)
        : Entry(method.append(" ").append(path), std::move(answer)) {}
};

// For the server's operator, never over HTTP. It returns the text to print, or throws std::invalid_argument.
using Words = std::span<const std::string>;
using Commands = Functions<std::string(Call&, Words)>;
using Command = Commands::Entry;
std::string lineByLine(const Value& rows);  // one row on each line, as JSON, so that it can be searched

std::string upTo(std::size_t most, std::string_view text);  // at most so many bytes, without cutting a letter

}  // namespace server
