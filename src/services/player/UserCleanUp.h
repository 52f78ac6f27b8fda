// Keeps the player's state from growing for ever.
#pragma once
#include <string_view>

namespace game {
class User;
}

namespace game::UserCleanUp {

// What this device had before the backend's copy was merged in. Not needed once it is on the disk.
constexpr std::string_view JOINED_COPY = "joinedCopy";

void cleanUnusedProperties(User&);  // at every start

// These are defined with the events.
void clearUnusedEventProgress(User&);
void runIfDue();  // at home: the above, once a month, when the backend has told which events there are
// If the clock was ahead, running events were forgotten: this brings back their records and paid prizes.
void takeBackIfItWasEarly();

}  // namespace game::UserCleanUp
