// Questions about a component; defined in features/collections/ComponentsOfEvents.cpp.
#pragma once
#include <string>
#include <string_view>

namespace game {

bool ownsComponent(std::string_view name);  // false for an unknown one
std::string
collectibleOf(std::string_view component);  // collectible that it belongs to; names its picture and scene too

}  // namespace game
