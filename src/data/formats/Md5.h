#pragma once
#include <string>
#include <string_view>

namespace rt {

// 32 lower-case hex digits. It tells versions of a file apart; it protects nothing.
std::string md5(std::string_view bytes);

}  // namespace rt
