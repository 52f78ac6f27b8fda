// All that is known of one event, for the function that works out which prizes the player has earned in it
//
//     const Kind TRAIL{"LTM", followTheTrail};
//
// An event that also pays for deeds other than wins has a watcher, which notes them while the event runs. A
// win streak has no Kind: its gifts last for one level only, so the class in Truck.h checks them in that
// level.
#pragma once
#include "Promises.h"

namespace journey {

struct Story {
    const server::Calendar::Event& event;
    const rt::Value& written;  // the event's document
    std::vector<Win> wins;     // won while the event was open, the earliest first
    Seen& seen;
    std::function<rt::Value(const char* operation, const rt::Value& params)> askTheServer;
    std::vector<Promise> promises;

    bool isOver() const { return event.endTime <= rt::now(); }
    void promise(const rt::Value& goal, const std::string& deed, const Moment&, const rt::Value& rewards,
                 bool isCertain = true);
    // Makes the last `ofTheLast` promises a choice: one of them must be paid.
    void letOneBePaid(const std::string& choice, std::size_t ofTheLast);
};

struct Kind {
    using Reader = void (*)(Story&);
    using Watcher = void (*)(const server::Calendar::Event&, Seen&);

    // `type` is the event's type or theme in the calendar. When the game logs a prize of the event, it names
    // the event's id or `source`.
    Kind(const std::string& type, Reader, Watcher = nullptr, std::string source = "");
    static const Kind* of(const server::Calendar::Event&);

    Reader read;
    Watcher watch;
    std::string source;
};

inline bool isOnAMap(const Win& win) {
    constexpr int FIRST_LEVEL_ON_A_MAP = 90'001;
    return win.level >= FIRST_LEVEL_ON_A_MAP;
}

}  // namespace journey
