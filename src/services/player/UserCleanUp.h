// Keeps the player's state from growing for ever.
#pragma once
#include <string_view>

namespace game {
class User;
}

namespace game::UserCleanUp {

// A key of the player's state. A merge with the backend's copy keeps here what this device's state was
// before. This is needed only if the merged state cannot be saved on this device: see UserRecovery.cpp. After
// a successful save, the next start deletes the key.
constexpr std::string_view JOINED_COPY = "joinedCopy";

void cleanUnusedProperties(User&);  // call it at every start

// These are defined with the events.
void clearUnusedEventProgress(User&);
void runIfDue();  // call it at home; clears unused progress once a month, if the backend has sent the events
// If the clock was ahead, the clean-up removed records of running events. This restores them.
void takeBackIfItWasEarly();

}  // namespace game::UserCleanUp
