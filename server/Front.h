// The server's front
//
// Puts the server on a socket that strangers can reach too. One thread does everything, in turns: it reads
// what has arrived, lets the server answer the complete requests, and sends the responses. All saves that are
// answered in one turn share one wait for the disk, and all other requests of that turn share a second one. A
// long poll needs memory, but no thread.
//
// A slow caller delays nobody else. Each has a limited time to send a request, and to receive the response.
// If there are too many callers, the one that has kept the server waiting longest is dropped. If all requests
// and responses together need too much memory, only callers that use more than a fair share of it are
// dropped.
#pragma once
#include "server/Server.h"

#include <chrono>
#include <list>

struct MHD_Connection;
struct MHD_Daemon;

namespace server {

Milliseconds now();  // by the machine's clock

int listenOn(const std::string& address, int port);  // returns a socket; port 0 means any free port

class Front {
public:
    struct Limits {
        unsigned callers = 1500;
        unsigned waiting = 750;                      // callers in long polls
        std::size_t headBytes = 32 << 10;            // memory for reading the headers of one request
        std::size_t bodyBytes = 32 * LARGEST_BODY;   // of all requests and responses together
        std::chrono::milliseconds toFinish{20'000};  // to send a request, or to receive its response
    };

    Front(Server& server, int listeningSocket) : Front(server, listeningSocket, Limits()) {}
    Front(Server&, int listeningSocket, Limits);
    Front(const Front&) = delete;
    ~Front();

    int port() const;
    void turn(std::chrono::milliseconds longest);  // waits at most that long for something to do

private:
    struct Caller;
    struct Callbacks;
    using Callers = std::list<Caller>;

    void meet(MHD_Connection*, void*& caller);
    void takeHead(Caller&, const char* method, const char* path);
    bool takeBody(Caller&, const char* bytes, std::size_t count);
    bool sendAnswer(Caller&);
    void forgetRequest(Caller&);

    void step(Caller&, Callers& into);  // moves the caller to the end of that list
    void hold(Caller&, std::size_t bytes);
    void dismiss(Caller&);
    void letAllIn();
    void gather();
    void askAgainForNews();
    void forgetThoseWhoHaveLeft();
    std::vector<Caller*> nextToAnswer();
    void answer();
    std::size_t answer(std::span<Caller* const>, const std::function<bool(std::size_t answered)>& mayGoOn);
    std::chrono::milliseconds untilNextDuty() const;

    Server& _server;
    const Limits _limits;
    Callers _slow;     // still sending or receiving
    Callers _asking;   // have sent a complete request
    Callers _waiting;  // in a long poll, without news yet
    std::size_t _bytesHeld = 0, _answeredLast = 0;
    bool _hasMet = false;  // a caller has connected since the last turn
    MHD_Daemon* _daemon;
};

}  // namespace server
