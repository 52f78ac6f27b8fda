#pragma once
#include "server/Service.h"

namespace server {

constexpr Table PROFILES{"profiles"};  // {n: name, i: picture's address, d: the game's own}

}  // namespace server
