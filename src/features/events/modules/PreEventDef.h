#pragma once
#include "data/BitFlag.h"
#include "data/Record.h"

#include <limits>

namespace game {

struct EventDef;

// The time before an event in which players register for it, with tickets. The event only starts for
// registered players.
struct PreEventDef {
    static constexpr rt::BitFlag::Flags PRE_EVENT_STATE_ENOUGH_KEYS = 1, PRE_EVENT_STATE_STARTED = 2;
    static constexpr rt::BitFlag::Flags PRE_EVENT_STATE_REGISTERED = 4, PRE_EVENT_STATE_END = 8;

    double endTime = std::numeric_limits<double>::quiet_NaN();
    int maxAmountOfKeysToHave = 0;
    rt::Value registration;           // {amount}: the number of tickets
    rt::Value purchase_registration;  // {cost_amount}: the price of a missing ticket
    double repeatEndTimeOffset = 0;   // from the event's start; replaces `endTime`
    bool inited = false;

    void init() { inited = true; }
    rt::BitFlag getPreEventState(const EventDef&) const;
    bool registerToEvent(const EventDef&) const;
    // The mark in `shownPopups` for a player who has been told that the round has begun.
    static std::string roundMark(const EventDef&);

    static const rt::FieldList& fields();
};

}  // namespace game
