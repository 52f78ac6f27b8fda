#pragma once
#include "server/Service.h"

namespace server {

constexpr Table PROFILES{"profiles"};       // {n: name, i: picture's address, d: the game's own}
constexpr std::string_view NETWORK = "fb";  // friends know each other by their ids there, without this

std::string playerWithId(Call&, const std::string& id);  // a friend's, or any public one; empty for nobody's

}  // namespace server
