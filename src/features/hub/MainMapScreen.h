// STAND-IN
#pragma once
#include "runtime/navigation/Screen.h"

namespace game {

// Home: the juice bar on its deck, what the player owns, and the way to the next level.
class MainMapScreen : public rt::Screen {
private:
    void initialize() override;
    void fadeIn();
};

}  // namespace game
