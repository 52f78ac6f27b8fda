#pragma once
#include "features/events/EventGoalDef.h"
#include "features/events/UserEventProgressVO.h"

namespace game {

struct EventDef;

struct PlayedLevel {
    int id = 0;
    std::string_view flow;  // the event in whose own flow the level is played, if any
    int frontier = 0;       // the furthest level of the map that the player has unlocked
};

// One of the rules of a live event, with its settings. An event's modules are all fields of EventDef whose
// type derives from this class. If all of them accept a level (`isLevelValid`), the event reads the player's
// record once, lets each module change it, and saves it if one of them returns true. `onLevelWin` is called
// as soon as the level's goals are met, and `onWinGrown` for everything that the last move and the bonus add
// afterwards.
struct EventModule {
    using Progress = UserEventProgressVO;

    virtual ~EventModule() = default;

    virtual bool shouldDisplayBadge(const EventDef&, const Progress&) const { return false; }
    virtual bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const { return false; }
    virtual bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const { return false; }
    virtual bool onWinGrown(const EventDef&, Progress&, const PlayedLevel&) const { return false; }
    virtual bool isLevelValid(const EventDef&, const Progress&, const PlayedLevel&) const { return true; }
};

}  // namespace game
