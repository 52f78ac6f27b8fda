// The server's front
//
// Puts the server on a socket, where strangers knock too. One thread does it all, in turns: it reads whatever
// has come, has the server answer all complete requests together, and sends the answers. So one wait for the
// disk serves everybody who came meanwhile, and whoever waits for news costs memory, but no thread.
//
// A caller can hold up only himself. Whoever keeps us waiting has a time to finish, and once there are too
// many callers, those go first who have kept us waiting longest. So do they if all send or ask for too much
// at once, but nobody goes who has no more than his share.
#pragma once
#include "server/Server.h"

#include <chrono>
#include <list>

struct MHD_Connection;
struct MHD_Daemon;

namespace server {

Milliseconds now();  // by the machine's clock

int listenOn(const std::string& address, int port);  // answers a socket; 0 is any free port

class Front {
public:
    struct Limits {
        unsigned callers = 1500;
        unsigned waiting = 750;                      // of them, for news
        std::size_t headBytes = 32 << 10;            // of one request, with what the reading of it takes
        std::size_t bodyBytes = 32 * LARGEST_BODY;   // of all requests and answers together
        std::chrono::milliseconds toFinish{20'000};  // a request, or the taking of its answer
    };

    Front(Server& server, int listeningSocket) : Front(server, listeningSocket, Limits()) {}
    Front(Server&, int listeningSocket, Limits);
    Front(const Front&) = delete;
    ~Front();

    int port() const;
    void turn(std::chrono::milliseconds longest);  // waits so long for something to do

private:
    struct Caller;
    struct Callbacks;
    using Callers = std::list<Caller>;

    void meet(MHD_Connection*, void*& caller);
    void takeHead(Caller&, const char* method, const char* path);
    bool takeBody(Caller&, const char* bytes, std::size_t count);
    bool sendAnswer(Caller&);
    void forgetRequest(Caller&);

    void step(Caller&, Callers& into);  // the caller has come forward: he is now the last there
    void hold(Caller&, std::size_t bytes);
    void dismiss(Caller&);
    void letAllIn();
    void gather();
    void askAgainForNews();
    void forgetThoseWhoHaveLeft();
    std::vector<Caller*> nextToAnswer();
    void answer();
    std::chrono::milliseconds untilNextDuty() const;

    Server& _server;
    const Limits _limits;
    Callers _slow;     // we wait for them
    Callers _asking;   // they have asked
    Callers _waiting;  // they have asked for news, and there is none yet
    std::size_t _bytesHeld = 0, _answeredLast = 0;
    bool _hasMet = false;  // somebody since that was last asked
    MHD_Daemon* _daemon;
};

}  // namespace server
