// Keeps the player's state from growing for ever.
#pragma once
#include <string_view>

namespace game {
class User;
}

namespace game::UserCleanUp {

// What this device had when the backend's copy joined it. Once it is on the disk, nobody needs it.
constexpr std::string_view JOINED_COPY = "joinedCopy";

void cleanUnusedProperties(User&);  // at every start

// These are defined with the events.
void clearUnusedEventProgress(User&);
void runIfDue();  // at home: the above, once a month, when the backend has told which events there are
// With a clock that was ahead, events were forgotten that still run: their records and paid prizes come back.
void takeBackIfItWasEarly();

}  // namespace game::UserCleanUp
