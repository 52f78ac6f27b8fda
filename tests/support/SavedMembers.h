#pragma once

namespace test {

// The game's code must declare every member of the player's state, and every timestamp in its other records:
// see services/player/SavedMembers.h. Fails the test for each that is saved without a declaration.
void expectSavedMembersToBeNamed();

}  // namespace test
