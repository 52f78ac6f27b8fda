#pragma once
#include "runtime/core/Scope.h"

namespace game {

// Much of what a player waits for is stored as a moment: when the wheel was last turned, when the next free
// heist comes. If the device's clock was ahead then, and has been put right since, the wait would last until
// the wrong date comes round. So whenever a start finds that the game has known a later time than today's,
// all these moments move back by as much: see SavedMembers.h. Called before the features read their records.
void putStoredMomentsRight();

// The same for a clock that is put right while the window is open, for as long as that scope lasts. The
// features read their records again.
void watchTheClock(rt::Scope&);

}  // namespace game
