#pragma once
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace test {

// An HTTP server on this machine. `answer` runs on the server's own thread: it gets the whole request and
// returns the whole response, or an empty text to keep the caller waiting.
class LoopbackServer {
public:
    using Answer = std::function<std::string(const std::string& request)>;
    explicit LoopbackServer(Answer);
    LoopbackServer(const LoopbackServer&) = delete;
    ~LoopbackServer();

    static std::string response(int status, const std::string& body, const std::string& moreHeaders = "");

    const std::string& address() const { return _address; }
    std::vector<std::string> requests() const;

private:
    void serve();

    Answer _answer;
    int _socket;
    std::string _address;
    mutable std::mutex _mutex;
    std::vector<std::string> _requests;
    std::thread _thread;
};

}  // namespace test
