#pragma once
#include <string_view>

namespace game {

// For a popup whose few drawings are seldom needed: they are there when this returns, and stay.
void loadSceneAtOnce(std::string_view scene, std::string_view oneOfItsTextures);

}  // namespace game
