#pragma once
#include "data/BitFlag.h"
#include "data/Record.h"

#include <limits>

namespace game {

struct EventDef;

// The time before an event in which players register for it, with tickets. It starts only for those who did.
struct PreEventDef {
    static constexpr rt::BitFlag::Flags PRE_EVENT_STATE_ENOUGH_KEYS = 1, PRE_EVENT_STATE_STARTED = 2;
    static constexpr rt::BitFlag::Flags PRE_EVENT_STATE_REGISTERED = 4, PRE_EVENT_STATE_END = 8;

    double endTime = std::numeric_limits<double>::quiet_NaN();
    int maxAmountOfKeysToHave = 0;
    rt::Value registration;           // {amount} of tickets
    rt::Value purchase_registration;  // {cost_amount} of one that is missing
    double repeatEndTimeOffset = 0;   // from the event's start; it takes the place of `endTime`
    bool inited = false;

    void init() { inited = true; }
    rt::BitFlag getPreEventState(const EventDef&) const;
    bool registerToEvent(const EventDef&) const;
    // The mark among its shown popups that the player has been told that the round runs.
    static std::string roundMark(const EventDef&);

    static const rt::FieldList& fields();
};

}  // namespace game
