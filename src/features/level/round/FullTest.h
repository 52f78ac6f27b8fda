#pragma once

// Functions for the test that plays the game by itself. They are defined in app/editor/fulltest.
namespace game::FullTest {

bool isRunning();
void onResultShown(bool won);

}  // namespace game::FullTest
