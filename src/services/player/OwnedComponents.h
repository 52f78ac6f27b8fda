#pragma once
#include <string_view>

namespace game {

bool ownsComponent(std::string_view name);  // one that there is; features/collections knows

}  // namespace game
