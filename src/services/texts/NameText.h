#pragma once
#include <string>
#include <string_view>

namespace game {

// Writes a name such as "Odalind" or "Alder B." in the letters of the player's language. Only for the game's
// own characters: names that players have chosen stay as they are.
std::string nameText(std::string_view townsperson);

}  // namespace game
