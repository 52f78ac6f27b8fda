// Plain sockets for the developers' tools. They never block: their owner polls them.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace rt {

class FileDescriptor {
public:
    explicit FileDescriptor(int number = -1) : _number(number) {}
    FileDescriptor(FileDescriptor&& other) noexcept : _number(other.release()) {}
    FileDescriptor& operator=(FileDescriptor&& other) noexcept;
    ~FileDescriptor();

    int get() const { return _number; }
    explicit operator bool() const { return _number >= 0; }

private:
    int release();
    int _number;
};

struct Datagram {
    std::string sender;  // its address, "192.168.0.7"
    std::string bytes;
};

class UdpSocket {
public:
    static constexpr std::size_t LARGEST = 65'535;

    bool listen(std::uint16_t port);  // on all addresses of this machine
    bool isOpen() const { return bool(_socket); }
    void close() { _socket = FileDescriptor(); }
    std::optional<Datagram> receive();  // none if nothing has arrived
    static bool send(const std::string& address, std::uint16_t port, std::string_view bytes);

private:
    FileDescriptor _socket;
};

class TcpConnection {
public:
    TcpConnection(const std::string& address, std::uint16_t port);

    void write(std::string_view bytes) { _unsent.append(bytes); }
    std::string exchange();                        // sends what was written, and returns what has arrived
    bool isOpen() const { return bool(_socket); }  // also true while it is still connecting

private:
    FileDescriptor _socket;
    std::string _unsent;
};

}  // namespace rt
