#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// Counts the levels that a player wins beyond the end of the map. EocFlowManager hands them out.
struct EventEocDef : EventModule {
    std::vector<int> levelBank;  // for random draws; without one they come from the map
    std::vector<EventGoalDef> goals;

    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();
};

}  // namespace game
