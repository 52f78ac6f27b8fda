// Several travellers on one server
//
// The game knows one player only, so each traveller has a separate process. They play each day one after the
// other, and hand the server's records on. So the same seeds give the same journeys, however busy the machine
// is. The leading process also compares what the game told each traveller about the contests that have ended.
#pragma once
#include "data/Value.h"

#include <map>
#include <vector>

namespace test {
class TestServer;
}

namespace journey {

class Turns {
public:
    explicit Turns(int travellers);  // if several, starts a process for each; this one leads them

    bool hasTravellers() const { return !_travellers.empty(); }
    // Runs until all travellers are done, and returns main's result. Saves the server's records in the
    // folder, if one is given.
    int lead(const std::string& folder);
    int number() const { return _number; }  // the number of this process's traveller, from 1

    // Wait for this traveller's turn, and end it. A single traveller never waits.
    void await(test::TestServer&);
    void pass(test::TestServer&, const rt::Value& endedContests);

private:
    struct Traveller {
        int process, line;
    };
    void compare(int traveller, const rt::Value& endedContests);

    std::vector<Traveller> _travellers;
    int _number = 1, _leader = -1;
    struct Account {
        int traveller;
        rt::Value standings;
    };
    std::map<std::string, std::map<int, Account>> _told;  // by contest and place
    bool _agrees = true;
};

// The contests whose final prize is known, by the id of the group or else of the event: {place, standings}.
// The standings begin with the best player.
rt::Value endedContests();

}  // namespace journey
