// Decides what follows a level. For levels outside the main map, this depends on the live event.
#pragma once
#include "features/level/popups/LevelResult.h"

namespace game {

struct EventDef;

namespace LevelEndRouting {

bool mayBeTuned(const LevelDef&);
void noteLevelStart(const LevelDef&);  // tells the events whether the level was won before
void noteLevelEnd();

// Saves at which attempt the level was first won, and pays the extra rewards for that attempt. It is called
// before the celebration, so closing the game during the celebration loses nothing.
void bookWin(const LevelDef&, bool wasAtEndOfContent);
void afterWin(const LevelResult&);

void offerMoreMoves(const LevelDef&);
void afterLoss(const LevelDef&);

struct Loss {
    bool lifeAtStake = false;  // a heart was spent; also true while hearts are unlimited
    bool inMapFlow = false;
    const EventDef* event = nullptr;
};
enum class LossRoute { LevelFailedPopup, RelockPopup, EventMap, LeavePointsFlow, Home };
LossRoute routeOf(const Loss&);

}  // namespace LevelEndRouting
}  // namespace game
