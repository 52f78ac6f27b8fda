// Keeps the player's state from growing for ever.
#pragma once
#include <string_view>

namespace game {
class User;
}

namespace game::UserCleanUp {

// This device's state before the backend's copy was merged in. It is deleted as soon as the merge is on the
// disk.
constexpr std::string_view JOINED_COPY = "joinedCopy";

void cleanUnusedProperties(User&);  // call it at every start

// These are defined with the events.
void clearUnusedEventProgress(User&);
void runIfDue();  // call it at home; clears that progress once a month, if the backend has sent the events
// If the clock was ahead, running events were removed. This restores their records and paid prizes.
void takeBackIfItWasEarly();

}  // namespace game::UserCleanUp
