// Which kinds of piece a level has, and what it would be without one of them.
//
// A kind includes the pieces that only make sense with it: a pumpkin its vines, a belt its ends. A kind is
// named after its main piece. Fruit, the outline and the pieces that a mode needs (dirt, a path, the boss's
// tiles) are not kinds.
#pragma once
#include "data/Value.h"

#include <set>
#include <string>

namespace test {

std::set<std::string> kindsIn(const rt::Value& level);

// The kinds that no goal asks for.
std::set<std::string> kindsToMiss(const rt::Value& level);

// Replaces blockers and placed special pieces of this kind by fruit of any colour, removes its tiles, walls
// and locks, and spawns no more of it. Where fruit came out of a portal, it now drops in from above.
rt::Value withoutKind(rt::Value level, const std::string& kind);

}  // namespace test
