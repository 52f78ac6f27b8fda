// A level in which the game was closed. Leaving a level by its menu asks first; a player who closed the
// game is told when they come back: at home, or in level 1, which a new player does not leave for home before
// it is over.
#pragma once
#include <string>

namespace game::ClosedLevel {

// The text that says what it cost. Empty if the last run left no level open, or it was free; and once this
// run has begun another.
std::string word();
void tell(const std::string& word);

}  // namespace game::ClosedLevel
