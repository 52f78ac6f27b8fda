// The game's server
//
// It has one door, `handle`. It reads no clock, draws no chance, starts no thread and keeps nothing outside
// its file, so a test can play a fortnight against it twice the same way; program/ puts it on a socket. What
// it answers is up to the files in services/ (see Service.h). Each request is one transaction, undone by any
// exception.
#pragma once
#include "server/Content.h"
#include "server/Database.h"
#include "server/Http.h"

#include <functional>

namespace server {

class Call;

class Server {
public:
    Server(std::string databaseFile, Content content)
        : _database(std::move(databaseFile)), _content(std::move(content)) {}

    Response handle(const HttpRequest&, Milliseconds now);
    std::string command(std::span<const std::string> words,
                        Milliseconds now);  // throws std::invalid_argument

    Database& database() { return _database; }
    Content& content() { return _content; }

private:
    void transact(const std::function<void()>&);

    Database _database;
    Content _content;
};

}  // namespace server
