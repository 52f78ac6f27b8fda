// The game's server
//
// `handle` answers the games, `command` the operator. The server reads no clock, starts no thread and keeps
// nothing outside its file, so a test can repeat a fortnight of play; Front.h puts it on a socket. The
// responses come from services/ (see Service.h). An exception undoes what its request wrote.
#pragma once
#include "server/Content.h"
#include "server/Database.h"
#include "server/Http.h"

#include <functional>

namespace server {

class Call;

class Server {
public:
    Server(std::string databaseFile, Content content, IfDamaged ifDamaged = IfDamaged::BeginAnew)
        : _database(std::move(databaseFile), ifDamaged), _content(std::move(content)) {}

    Response handle(const HttpRequest& request, Milliseconds now) {
        return std::move(handle(std::array{&request}, now)[0]);
    }
    // Answers the requests in their order, as long as `mayGoOn` returns true. Its argument is the number of
    // requests that have been answered. All share one transaction, and so one wait for the disk.
    std::vector<Response> handle(
        std::span<const HttpRequest* const>, Milliseconds now,
        const std::function<bool(std::size_t)>& mayGoOn = [](std::size_t) { return true; });
    std::string command(std::span<const std::string> words,
                        Milliseconds now);  // throws std::invalid_argument

    std::int64_t changes() const { return _database.changes(); }  // grows with each write through this server
    Database& database() { return _database; }
    Content& content() { return _content; }

private:
    Response answer(const HttpRequest&, Milliseconds now);
    void transact(const std::function<void()>&);

    Database _database;
    Content _content;
};

}  // namespace server
