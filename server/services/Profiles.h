#pragma once
#include "server/Service.h"

namespace server {

constexpr Table PROFILES{"profiles"};       // {n: name, i: picture's address, d: the game's own data}
constexpr std::string_view NETWORK = "fb";  // prefix of social ids; friends' ids are the part after it

std::string playerWithId(Call&, const std::string& id);  // a friend's id, or any public one; empty if unknown

}  // namespace server
