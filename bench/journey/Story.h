// One event as the account knows it, for whoever reads out of it what the player has earned there
//
//     const Kind TRAIL{"LTM", followTheTrail};
//
// A kind of event that has no reader is not followed, and nothing that it pays is looked at. These are: the
// streak, which pays nothing that can be kept; the regatta, the falls and the seasonal story; the jar, the
// post and the catch, to which nothing leads.
#pragma once
#include "Promises.h"

namespace journey {

struct Story {
    const server::Calendar::Event& event;
    const rt::Value& written;  // its document
    std::vector<Win> wins;     // while it ran, in their order
    Seen& seen;
    std::function<rt::Value(const char* operation, const rt::Value& params)> askTheServer;
    std::vector<Promise> promises;

    bool isOver() const { return event.endTime <= now(); }
    static rt::Milliseconds now();
    void promise(const rt::Value& goal, const std::string& deed, const Win&, const rt::Value& rewards,
                 bool isCertain = true);
};

struct Kind {
    using Reader = void (*)(Story&);
    Kind(std::string type, Reader);  // as the calendar has it
    static Reader of(const std::string& type);
};

inline bool isOnAMap(const Win& win) {
    constexpr int FIRST_LEVEL_ON_A_MAP = 90'001;
    return win.level >= FIRST_LEVEL_ON_A_MAP;
}

}  // namespace journey
