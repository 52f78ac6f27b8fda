// The places of the game that were found from one starting point, and the steps between them.
#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

namespace ways {

struct Step {
    std::string from, to;    // names of places; an empty `to` means that all has been tried at `from`
    std::string way;         // all that was done from the beginning on
    int length = 0;          // how many deeds the way has
    bool arrives = false;    // whether the way ends at home or on a board, where the player can go on
    std::string fault = {};  // what the game did wrong there

    std::string line() const;
    static Step of(const std::string& line);
};

struct Find {
    std::string what, way;
    int length = 0;
};

class Chart {
public:
    void add(const Step&);
    bool enter(const std::string& place, int length);  // false if an earlier way to the place was as short
    void forgetEntries() { _entered.clear(); }         // lets longer ways pass through known places again
    // A place leads on if one of its steps arrives, or goes to another place that leads on. A place where not
    // all has been tried yet counts as leading on, too.
    bool leadsOn(const std::string& place) const;
    bool knows(const std::string& from, const std::string& to) const;

    enum class DeadEnds { Ignored, Reported };
    std::vector<Find> finds(DeadEnds) const;  // the shortest way to each fault, and to each dead end

private:
    std::set<std::string> placesThatLeadOn() const;

    std::vector<Step> _steps;
    std::map<std::string, int> _entered;
    std::set<std::string> _finished;
};

}  // namespace ways
