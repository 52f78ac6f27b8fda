#pragma once

namespace test {

// Fails the test for each saved member and each saved timestamp that the game's code does not declare: see
// services/player/SavedMembers.h.
void expectSavedMembersToBeNamed();

}  // namespace test
