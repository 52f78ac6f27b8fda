// Where the player is led when a level has ended. Off the main map that depends on the live event being
// played.
#pragma once
#include "features/level/popups/LevelResult.h"

namespace game {

struct EventDef;

namespace LevelEndRouting {

bool mayBeTuned(const LevelDef&);
void noteLevelStart(const LevelDef&);  // saved in the progress of the events
void noteLevelEnd();

// The first win's attempt and its rewards. This comes before the celebration, so that closing the game during
// it loses nothing.
void bookWin(const LevelDef&, bool wasAtEndOfContent);
void afterWin(const LevelResult&);

void offerMoreMoves(const LevelDef&);
void afterLoss(const LevelDef&);

struct Loss {
    bool lifeAtStake = false;  // a heart was spent, or hearts are unlimited
    bool inMapFlow = false;
    const EventDef* event = nullptr;
};
enum class LossRoute { LevelFailedPopup, RelockPopup, EventMap, LeavePointsFlow, Home };
LossRoute routeOf(const Loss&);

}  // namespace LevelEndRouting
}  // namespace game
