#pragma once
#include "runtime/core/Scope.h"

namespace game {

// Much of what a player waits for is stored as a moment: when the wheel was last turned, when the next free
// heist comes. If the device's clock was ahead then, and has been corrected since, the wait would last until
// the wrong date comes. So each start looks for the latest time at which something happened, according to the
// saves. If that is more than two minutes in the future, all stored moments that are still to come move back
// by the difference: see SavedMembers.h. Call this before the features read their records.
void putStoredMomentsRight();

// Does the same when the clock is corrected while the game runs, for as long as the scope lasts. The features
// then read their records again.
void watchTheClock(rt::Scope&);

}  // namespace game
