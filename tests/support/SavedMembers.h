#pragma once

namespace test {

// Fails the test for each member of the player's state, and each timestamp in the game's other records, that
// the game's code does not declare: see services/player/SavedMembers.h.
void expectSavedMembersToBeNamed();

}  // namespace test
