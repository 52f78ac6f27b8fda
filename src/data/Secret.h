#pragma once
#include <string>

namespace rt {

// 128 random bits from the system, as 32 lower-case hex digits: for keys and codes.
std::string drawSecret();

}  // namespace rt
