#pragma once
#include <string_view>
#include <vector>

namespace rt {

// "1-3,7" names 1, 2, 3 and 7. Anything else, such as a part with a blank, is ignored.
std::vector<int> numbersIn(std::string_view ranges);

}  // namespace rt
