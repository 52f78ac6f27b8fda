#pragma once
#include <string>

namespace game {

// The game's server as a child process, on a free port of this machine. Other users of the machine cannot
// play on it. The game does not wait while the server starts: early requests queue at its socket. The server
// ends with this object, and also if the game crashes. If it cannot be started, the game plays offline.
class LocalServer {
public:
    LocalServer(const std::string& dataFolder, const std::string& packageFolder);
    LocalServer(const LocalServer&) = delete;
    ~LocalServer();

    const std::string& address() const { return _address; }  // empty if there is no server
    int processId() const { return _child; }
    bool hasEnded();  // true also if it could not be started

private:
    std::string _address;
    int _child = -1;
    int _lifeline = -1;
};

}  // namespace game
