#pragma once
#include <string_view>

namespace game {

// For a popup with few drawings that are seldom needed. They are loaded before this returns, and never freed.
void loadSceneAtOnce(std::string_view scene, std::string_view oneOfItsTextures);

}  // namespace game
