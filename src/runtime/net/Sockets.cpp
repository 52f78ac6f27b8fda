#include "runtime/net/Sockets.h"

#include <arpa/inet.h>
#include <cerrno>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

namespace rt {
namespace {

std::optional<sockaddr_in> placeOf(const std::string& address, std::uint16_t port) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(port);
    return inet_pton(AF_INET, address.c_str(), &place.sin_addr) == 1 ? std::optional(place) : std::nullopt;
}

FileDescriptor makeSocket(int kind) {
    return FileDescriptor(::socket(AF_INET, kind | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
}

const sockaddr* plain(const sockaddr_in& place) {
    return reinterpret_cast<const sockaddr*>(&place);
}

bool isOnlyEarly() {
    return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR || errno == ENOTCONN;
}

}  // namespace

FileDescriptor& FileDescriptor::operator=(FileDescriptor&& other) noexcept {
    std::swap(_number, other._number);
    return *this;
}

FileDescriptor::~FileDescriptor() {
    if (_number >= 0) ::close(_number);
}

int FileDescriptor::release() {
    return std::exchange(_number, -1);
}

bool UdpSocket::listen(std::uint16_t port) {
    _socket = makeSocket(SOCK_DGRAM);
    // Lets a tool on this machine listen on the same port.
    const int yes = 1;
    ::setsockopt(_socket.get(), SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    const sockaddr_in place = *placeOf("0.0.0.0", port);
    if (::bind(_socket.get(), plain(place), sizeof place) != 0) close();
    return isOpen();
}

std::optional<Datagram> UdpSocket::receive() {
    std::string bytes(LARGEST, '\0');
    sockaddr_in from{};
    socklen_t size = sizeof from;
    const ssize_t count =
        ::recvfrom(_socket.get(), bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&from), &size);
    if (count < 0) return std::nullopt;
    bytes.resize(std::size_t(count));
    char address[INET_ADDRSTRLEN] = {};
    inet_ntop(AF_INET, &from.sin_addr, address, sizeof address);
    return Datagram{address, std::move(bytes)};
}

bool UdpSocket::send(const std::string& address, std::uint16_t port, std::string_view bytes) {
    const FileDescriptor socket = makeSocket(SOCK_DGRAM);
    const auto place = placeOf(address, port);
    return place && ::sendto(socket.get(), bytes.data(), bytes.size(), 0, plain(*place), sizeof *place) ==
                        ssize_t(bytes.size());
}

TcpConnection::TcpConnection(const std::string& address, std::uint16_t port)
    : _socket(makeSocket(SOCK_STREAM)) {
    // Sends short messages at once, without waiting for more to send.
    const int yes = 1;
    ::setsockopt(_socket.get(), IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    const auto place = placeOf(address, port);
    if (!place || (::connect(_socket.get(), plain(*place), sizeof *place) != 0 && errno != EINPROGRESS))
        _socket = FileDescriptor();
}

std::string TcpConnection::exchange() {
    while (isOpen() && !_unsent.empty()) {
        const ssize_t sent = ::send(_socket.get(), _unsent.data(), _unsent.size(), MSG_NOSIGNAL);
        if (sent < 0 && isOnlyEarly()) break;
        if (sent < 0) _socket = FileDescriptor();
        _unsent.erase(0, std::size_t(std::max<ssize_t>(sent, 0)));
    }
    std::string received;
    char bytes[16'384];
    while (isOpen()) {
        const ssize_t count = ::recv(_socket.get(), bytes, sizeof bytes, 0);
        if (count < 0 && isOnlyEarly()) break;
        if (count <= 0) _socket = FileDescriptor();  // the other end has closed it, or it was never reached
        received.append(bytes, std::size_t(std::max<ssize_t>(count, 0)));
    }
    return received;
}

}  // namespace rt
