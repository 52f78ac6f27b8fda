#pragma once
#include <string_view>

namespace game {

// For a popup with few drawings that are seldom needed. Loads them before it returns, and never frees them.
void loadSceneAtOnce(std::string_view scene, std::string_view oneOfItsTextures);

}  // namespace game
