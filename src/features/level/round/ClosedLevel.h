// When the game is opened again, tells players what it cost them to close it during a level. (Leaving a level
// by its menu asks first.) They are told at home. New players go straight into level 1, and are told there.
#pragma once
#include <string>

namespace game::ClosedLevel {

// The text that says what closing the game cost. Empty if the game was not closed during a level, if that
// cost nothing, or if a level has been started since.
std::string word();
void tell(const std::string& word);

}  // namespace game::ClosedLevel
