// Makes the server misbehave: it is unreachable for days, and otherwise stalls, forgets, repeats itself and
// sends wrong responses. The configuration that it sends stays correct, since the game has to follow it.
#pragma once
#include "data/Random.h"
#include "support/TestServer.h"

namespace journey {

class BadServer {
public:
    BadServer(test::TestServer& server, std::uint64_t seed) : _server(server), _fate(seed) {}

    void beginADay();
    void behave();  // ends the server's misbehaviour

    bool isAway() const { return _daysAway > 0; }
    int misdeeds() const { return _misdeeds; }  // how often the server has misbehaved today
    bool hasEverMisbehaved() const { return _misbehaved; }

private:
    test::Trouble misdeed();
    rt::Value lieAbout(const rt::Value& truth);
    rt::Value twist(const rt::Value& truth);

    test::TestServer& _server;
    rt::Random _fate;
    int _daysAway = 0, _misdeeds = 0;
    bool _misbehaved = false;
};

}  // namespace journey
