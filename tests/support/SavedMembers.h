#pragma once

namespace test {

// Fails the test for each member and each timestamp that the game has saved without a line for it: see
// services/player/SavedMembers.h.
void expectSavedMembersToBeNamed();

}  // namespace test
