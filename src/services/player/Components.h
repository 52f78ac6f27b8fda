// Questions about the components of collectibles; defined in features/collections/ComponentsOfEvents.cpp.
#pragma once
#include <string>
#include <string_view>

namespace game {

bool ownsComponent(std::string_view name);  // false for an unknown component
// The collectible that the component belongs to. It names the component's picture and scene, too.
std::string collectibleOf(std::string_view component);

}  // namespace game
