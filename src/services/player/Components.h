// Questions about the components of collectibles; defined in features/collections/ComponentsOfEvents.cpp.
#pragma once
#include <string>
#include <string_view>

namespace game {

bool ownsComponent(std::string_view name);  // false for an unknown component
// The name of the component's collectible, which is also the name of the collectible's picture and scene.
std::string collectibleOf(std::string_view component);

}  // namespace game
