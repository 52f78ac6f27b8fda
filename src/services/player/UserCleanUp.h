// Keeps the player's state from growing for ever.
#pragma once

namespace game {
class User;
}

namespace game::UserCleanUp {

void cleanUnusedProperties(User&);  // at every start

// These are defined with the events.
void clearUnusedEventProgress(User&);
void runIfDue();  // at home: the above, once a month, when the backend has told which events there are
// With a clock that was ahead, events were forgotten that still run: their records and paid prizes come back.
void takeBackIfItWasEarly();

}  // namespace game::UserCleanUp
