#pragma once
#include <string>
#include <string_view>

namespace game {

// "Odalind" or "Alder B.", as the player's language writes it where its letters are not Latin. For the game's own
// people only: a name that a player chose stays as it is.
std::string nameText(std::string_view townsperson);

}  // namespace game
