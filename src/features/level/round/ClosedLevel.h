// Tells players what it cost them to close the game during a level. (Leaving a level by its menu asks first.)
// They are told at home or, if it was level 1, in the level, because a new player first comes home after
// winning it.
#pragma once
#include <string>

namespace game::ClosedLevel {

// The text that says what it cost. Empty if the game was not closed during a level, if that cost nothing, or
// if a level has been started since.
std::string word();
void tell(const std::string& word);

}  // namespace game::ClosedLevel
