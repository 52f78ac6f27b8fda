#pragma once
#include <string_view>
#include <vector>

namespace rt {

// "1-3,7" names 1, 2, 3 and 7. What is no number or range, with a blank say, names nothing.
std::vector<int> numbersIn(std::string_view ranges);

}  // namespace rt
