#include "app/LocalServer.h"

#include "data/Log.h"
#include "runtime/files/Folder.h"

#include <arpa/inet.h>
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace game {
namespace {

constexpr int CHILDS_SOCKET = 3;

// Returns the port, or 0 if the socket cannot listen.
int listenOnLoopback(int socket) {
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    auto* address = reinterpret_cast<sockaddr*>(&place);
    const bool listens = bind(socket, address, size) == 0 && listen(socket, SOMAXCONN) == 0 &&
                         getsockname(socket, address, &size) == 0;
    return listens ? ntohs(place.sin_port) : 0;
}

// Returns the error number, or 0.
int spawn(pid_t& child, std::vector<std::string> words, int input, int socket) {
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, input, STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, socket, CHILDS_SOCKET);
    posix_spawn_file_actions_addclosefrom_np(&actions, CHILDS_SOCKET + 1);
    const int error = posix_spawn(&child, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    return error;
}

}  // namespace

LocalServer::LocalServer(const std::string& dataFolder, const std::string& packageFolder) {
    const int listening = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int port = listenOnLoopback(listening);
    int ends[2] = {-1, -1};
    const int error =
        port == 0 || pipe2(ends, O_CLOEXEC) != 0
            ? errno
            : spawn(_child,
                    {rt::folderNearProgram("server") + "/hollowmere-server", "--data", dataFolder,
                     "--content", packageFolder + "/server", "--socket", std::to_string(CHILDS_SOCKET)},
                    ends[0], listening);
    close(listening);
    close(ends[0]);
    _lifeline = ends[1];
    if (error == 0) {
        _address = "http://127.0.0.1:" + std::to_string(port) + "/";
        return;
    }
    _child = -1;
    rt::getLogger("App").warn("The server cannot be started (%s); playing offline", std::strerror(error));
}

bool LocalServer::hasEnded() {
    if (_child >= 0 && waitpid(_child, nullptr, WNOHANG) != 0) _child = -1;
    return _child < 0;
}

LocalServer::~LocalServer() {
    close(_lifeline);
    if (_child < 0) return;
    kill(_child, SIGKILL);
    waitpid(_child, nullptr, 0);
}

}  // namespace game
