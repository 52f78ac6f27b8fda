// Keeps the player's state from growing for ever.
#pragma once
#include <string_view>

namespace game {
class User;
}

namespace game::UserCleanUp {

// This device's state before the backend's copy was merged in. The next start deletes it, because the merge
// is on the disk by then.
constexpr std::string_view JOINED_COPY = "joinedCopy";

void cleanUnusedProperties(User&);  // call it at every start

// These are defined with the events.
void clearUnusedEventProgress(User&);
void runIfDue();  // call it at home; clears unused progress once a month, if the backend has sent the events
// If the clock was ahead, the clean-up removed records of running events. This restores them.
void takeBackIfItWasEarly();

}  // namespace game::UserCleanUp
