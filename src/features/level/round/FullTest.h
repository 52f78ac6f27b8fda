#pragma once

// What the game must know of the test that plays it unattended; app/editor/fulltest answers.
namespace game::FullTest {

bool isRunning();
void onResultShown(bool won);

}  // namespace game::FullTest
