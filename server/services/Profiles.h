#pragma once
#include "server/Service.h"

namespace server {

constexpr Table PROFILES{"profiles"};       // {n: name, i: picture's address, d: the game's own data}
constexpr std::string_view NETWORK = "fb";  // a friend's social id is this prefix and the friend's id

// `id` is a friend's id, a social id or an alias. Returns an empty text if no player has it.
std::string playerWithId(Call&, const std::string& id);

}  // namespace server
