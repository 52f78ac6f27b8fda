// A level in which the game was closed. Whoever leaves one by its menu is asked first; whoever closes the
// game is told when they come back: at home, or in level 1, which a new player does not leave for home before
// it is over.
#pragma once

namespace game::ClosedLevel {

bool costAHeart();      // and the player has not come back from it yet
void tellOfTheHeart();  // while its round is still the current one

}  // namespace game::ClosedLevel
