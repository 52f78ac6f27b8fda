#pragma once
#include <string_view>
#include <vector>

namespace rt {

// Reads "1-3,7" as 1, 2, 3 and 7. Parts that are malformed or contain a space are ignored.
std::vector<int> numbersIn(std::string_view ranges);

}  // namespace rt
