#pragma once
#include <string>

namespace rt {

// 128 bits of the system's chance, as 32 lower-case hex digits: for whatever opens a door.
std::string drawSecret();

}  // namespace rt
