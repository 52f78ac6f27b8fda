#pragma once
#include <string_view>

namespace game {

// Loads a small scene that a popup seldom needs, and keeps it. Returns when the scene is loaded, or at once
// if its texture `oneOfItsTextures` is already there.
void loadSceneAtOnce(std::string_view scene, std::string_view oneOfItsTextures);

}  // namespace game
