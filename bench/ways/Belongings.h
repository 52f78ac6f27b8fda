#pragma once
#include "data/Value.h"

#include <string>

namespace ways {

rt::Value belongings();  // all that one tap could cost a player: name -> count

// Returns a text such as "coins 2090 -> 2000", or an empty one if nothing was lost.
std::string lossBetween(const rt::Value& meant, const rt::Value& has);

}  // namespace ways
