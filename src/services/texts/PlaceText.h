#pragma once
#include <string>

namespace game {

std::string placeText(int place);  // "1st", "23rd"

}  // namespace game
