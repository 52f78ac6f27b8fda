// STAND-IN
#pragma once
#include "features/events/EventDef.h"

namespace game::DebugEvents {

// A developer's times for an event hold for this run only.
inline void initializeEvent(EventDef& event, const rt::Value& eventData) {
    event.enabled = eventData["enabled"].toBool();
    event.expired = eventData["expired"].toBool();
    event.startTime = eventData["startTime"].toDouble();
    event.endTime = eventData["endTime"].toDouble();
}

}  // namespace game::DebugEvents
