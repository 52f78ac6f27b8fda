/*
 * Answers HTTP requests over a real socket, one connection at a time, on a thread of its own. The
 * constructor listens and learns its port before it starts the thread, so a caller can connect as
 * soon as it returns. Each request is recorded under the mutex before it is answered, and the
 * destructor ends the loop by shutting down the socket.
 */
#include "support/LoopbackServer.h"

#include "data/Errors.h"

#include <netinet/in.h>
#include <unistd.h>

namespace test {
namespace {

bool isWhole(const std::string& request) {
    constexpr std::string_view LENGTH = "Content-Length: ", END_OF_HEAD = "\r\n\r\n";
    const std::size_t head = request.find(END_OF_HEAD), length = request.find(LENGTH);
    if (head == request.npos) return false;
    // Without the header `length` is npos, which is not below `head`, so the body counts as empty.
    // The same test ignores a match inside the body.
    const std::size_t body = length < head ? std::stoul(request.substr(length + LENGTH.size())) : 0;
    return request.size() >= head + END_OF_HEAD.size() + body;
}

std::string readRequest(int connection) {
    std::string request;
    char buffer[4096];
    for (ssize_t count; !isWhole(request) && (count = read(connection, buffer, sizeof buffer)) > 0;)
        request.append(buffer, std::size_t(count));
    return request;
}

}  // namespace

LoopbackServer::LoopbackServer(Answer answer)
    : _answer(std::move(answer)), _socket(socket(AF_INET, SOCK_STREAM, 0)) {
    // The port stays zero, which lets the system choose a free one; getsockname then tells which.
    sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof place;
    auto* general = reinterpret_cast<sockaddr*>(&place);
    rt::require(bind(_socket, general, size) == 0 && listen(_socket, SOMAXCONN) == 0, "no port on loopback");
    getsockname(_socket, general, &size);
    _address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
    _thread = std::thread([this] { serve(); });
}

LoopbackServer::~LoopbackServer() {
    // The shutdown wakes the thread from accept. The socket is closed only after the join, so the
    // thread never uses a closed descriptor.
    shutdown(_socket, SHUT_RDWR);
    _thread.join();
    close(_socket);
}

std::string LoopbackServer::response(int status, const std::string& body, const std::string& moreHeaders) {
    return "HTTP/1.1 " + std::to_string(status) + " Answer\r\nConnection: close\r\n" + moreHeaders +
           "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

std::vector<std::string> LoopbackServer::requests() const {
    const std::lock_guard lock(_mutex);
    return _requests;
}

void LoopbackServer::serve() {
    std::vector<int> keptWaiting;
    for (int connection; (connection = accept(_socket, nullptr, nullptr)) >= 0;) {
        const std::string request = readRequest(connection);
        {
            const std::lock_guard lock(_mutex);
            _requests.push_back(request);
        }
        // The lock is already released here, so `answer` may itself call requests().
        const std::string response = _answer(request);
        // Without MSG_NOSIGNAL, a caller that has hung up would end the whole test process with
        // SIGPIPE.
        send(connection, response.data(), response.size(), MSG_NOSIGNAL);
        // A connection without an answer stays open until the server is destroyed, so its caller
        // sees neither data nor an end.
        if (response.empty())
            keptWaiting.push_back(connection);
        else
            close(connection);
    }
    for (int connection : keptWaiting) close(connection);
}

}  // namespace test
