// The town's calendar
//
// The same fourteen days repeat for ever, starting on Monday 1 January 2024. Days change at the server's
// midnight. Nothing runs in the background: which events there are is a function of the time.
//
// A row of content/server/calendar.json describes an event. "days" are its first and its last day; day 15 is
// the first day of the next fortnight. "by" says how the event reaches the games:
//
//     "events"            (the default) as an entry of EventsConfigLive, which has the members of the row's
//                         "entry", the "type", the times, and a defaultConfigId: the row's "template" or, if
//                         there is none, its "theme"
//     "versus", "boards"  in the lists of those services, which ask `eventsAt`
//     "config"            as the row's "config", which can change any document. It is sent days before the
//                         event, so the changed members must carry their own times; "linger" keeps it for
//                         that many days after the end
//
// Anywhere in a row, "@start" and "@end" are the event's times, "@1.5" is the time one and a half days after
// its start, and "@day" is the number of its first day. A row with "allEvents" true is only for servers
// started with --all-events, one with false for the others.
//
// Some rows replace two successive events of an older calendar. "renewed" is the day on which the second of
// them began, and the id of this second event is sent as "formerId". If a player has already begun the second
// event, their game goes on using that id, and so keeps the progress.
#pragma once
#include "server/Service.h"

namespace server::Calendar {

constexpr int DAYS = 14;
constexpr int CYCLES_REMEMBERED = 13;  // half a year, so that a late player still gets a contest's prize

struct Settings {
    bool allEvents = false;
    bool isInLocalTime = false;  // the machine's time zone, else UTC
    int daysAhead = 0;           // days that this calendar is ahead of the true one

    void makeToday(int day, Milliseconds now);  // 1 to DAYS; otherwise throws std::invalid_argument
    void applyTo(Content&) const;
    static Settings of(Content&);
};

struct Event {
    std::string id;     // "<theme>_<start date>"
    int dayNumber = 0;  // days from the first Monday to the event's start
    Milliseconds startTime = 0, endTime = 0;
    Value row;  // the row of calendar.json, with the event's times filled in

    std::string by() const { return row["by"].toString("events"); }
    Value entry() const;
};

int dayNumberAt(Content&, Milliseconds now);  // days since the first Monday

// The events of the previous, the current and the next fortnight.
const std::vector<Event>& eventsAt(Content&, Milliseconds now);
// The contests of the half year before those fortnights. Their prizes can still be fetched.
const std::vector<Event>& contestsBefore(Content&, Milliseconds now);

}  // namespace server::Calendar
