#pragma once
#include <string_view>

namespace game {

// For a popup whose few drawings are seldom needed: they are loaded when this returns, and never freed.
void loadSceneAtOnce(std::string_view scene, std::string_view oneOfItsTextures);

}  // namespace game
