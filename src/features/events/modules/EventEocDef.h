#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// Counts the levels that a player wins after the end of the map. LevelPoolManager chooses them.
struct EventEocDef : EventModule {
    std::vector<int> levelBank;  // for random draws; if empty, uses the map's levels
    std::vector<EventGoalDef> goals;

    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();
};

}  // namespace game
