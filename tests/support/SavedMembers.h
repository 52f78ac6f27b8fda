#pragma once

namespace test {

// Fails the test for each member, and each moment, that the game has saved and nobody has named: see
// services/player/SavedMembers.h.
void expectSavedMembersToBeNamed();

}  // namespace test
