// Keeps the player's state from growing for ever.
#pragma once

namespace game {
class User;
}

namespace game::UserCleanUp {

void cleanUnusedProperties(User&);  // at every start

// These two are defined with the events.
void clearUnusedEventProgress(User&);
void runIfDue();  // at home: the above, once a month, when the backend has told which events there are

}  // namespace game::UserCleanUp
