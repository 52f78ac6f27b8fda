// What the collections answer about a component, in features/collections/ComponentsOfEvents.cpp.
#pragma once
#include <string>
#include <string_view>

namespace game {

bool ownsComponent(std::string_view name);  // one that there is
std::string
collectibleOf(std::string_view component);  // that it is a part of; its picture and its scene bear that id

}  // namespace game
