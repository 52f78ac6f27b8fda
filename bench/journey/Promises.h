// What the events have promised for the levels that the player was seen to win
//
// The calendar lists the events, and each event's document lists what it pays for. This class reads both,
// without the game's code for events. Only the server knows the player's rank in a contest. So this class
// requests it as the game does, and then restores the server's records.
//
// Story.h says how each kind of event is read.
#pragma once
#include "Truck.h"
#include "runtime/clock/TimeSource.h"
#include "server/services/Calendar.h"

namespace test {
class TestServer;
}

namespace journey {

struct Moment {
    int day = 0;            // the day of the journey
    bool isCertain = true;  // false if the game was killed just then, and may not have saved it
};

struct Win : Moment {
    int level = 0, stars = 0;
    int newestLevel = 0;        // the newest level that the player had reached by then
    bool isPastTheMap = false;  // the player had already won every level of the map
    rt::Milliseconds begunAt = 0, wonAt = 0;
};

// Anything other than a win that may earn a prize.
struct Deed : Moment {
    std::string name;
    rt::Milliseconds time = 0;
    std::vector<rt::Milliseconds> rivals;  // in a race: when each rival arrives
};

// `end` is the time of the kill. Removes what the game still did after it (see Game::kill). What happened in
// the two frames before it may not have been saved, and becomes uncertain.
template <class Moments, class Time>
void forgetAfterAKill(Moments& moments, Time time, rt::Milliseconds end) {
    constexpr rt::Milliseconds TWO_FRAMES = 34;
    std::erase_if(moments, [&](const auto& moment) { return moment.*time > end; });
    for (auto& moment : moments) moment.isCertain &= end - moment.*time > TWO_FRAMES;
}

using Goods = std::map<std::string, int>;  // by name; "stickers" counts those of all packs

struct Promise {
    std::string event, goal;  // the game's log names one of these when it pays the prize
    std::string deed;         // "stop7 was won"
    int day = 0;              // the day of the deed
    Goods goods;
    bool isCertain = true;  // false if the prize may be paid, but need not be
    std::string choice;     // one of the promises with the same choice must be paid
};

// What has to be noted while an event runs, as it cannot be found out later.
struct Seen {
    int mostHeld = 0;                           // the most carts held at once in the cart chase
    rt::Value players;                          // the player's group, as the server last sent it to the game
    std::map<std::string, bool> wonTeamRounds;  // by the id of the player's group
    int coal = 0;                               // the balance of coal, which buys boxes in the event "catch"
    std::vector<Deed> deeds;
    int today = 0;

    // Call it several times a second for as long as the deed can be seen.
    void note(const std::string& deed, rt::Milliseconds time, std::vector<rt::Milliseconds> rivals = {});
};

class Promises {
public:
    static constexpr const char* BOX_OF_THE_CATCH = "mysteryBox_event";
    static constexpr const char* WHATEVER_IS_IN_IT = "component";

    Promises(test::TestServer&, const std::string& packageFolder, const server::Calendar::Settings&);
    Promises(const Promises&) = delete;
    ~Promises();

    // What the current and the recent events owe the player, the earliest event first.
    std::vector<Promise> earnedBy(const std::vector<Win>&);
    bool pays(std::string_view source) const;  // whether prizes from that source belong to a known event
    void seeHeldStalls(int);                   // call it on the cart chase's map: rivals may take carts back
    Streak runningStreak();
    void look(int day);  // notes what cannot be found out later; call it several times a second
    void afterAKill(rt::Milliseconds time);

private:
    bool readDocuments();
    std::vector<server::Calendar::Event> runningEvents();
    // Sends a request, and undoes its effect on the server.
    rt::Value wouldAnswer(const char* operation, const rt::Value& params);
    void noteSources(const server::Calendar::Event&, const rt::Value& written);

    test::TestServer& _server;
    server::Content _written;
    rt::Value _documents;               // by the names that the calendar gives them
    std::map<std::string, Seen> _seen;  // by event
    std::set<std::string> _sources;
};

}  // namespace journey
