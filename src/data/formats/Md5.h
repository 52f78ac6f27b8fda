#pragma once
#include <string>
#include <string_view>

namespace rt {

// 32 lower-case hex digits. To tell versions of a file apart, not for security.
std::string md5(std::string_view bytes);

}  // namespace rt
