// Which kinds of piece a level has, and what it would be without one of them.
//
// A kind includes the pieces that only make sense with it: a pumpkin its vines, a belt its ends. A kind's
// name is the type of its main piece. Fruit, the outline and the pieces that a mode needs (dirt, a path, the
// boss's tiles) are not kinds.
#pragma once
#include "data/Value.h"

#include <set>
#include <string>

namespace test {

std::set<std::string> kindsIn(const rt::Value& level);

// The kinds that no goal asks for.
std::set<std::string> kindsToMiss(const rt::Value& level);

// A blocker or a placed special piece becomes a fruit of any colour, tiles and walls go, a lock opens,
// nothing more of the kind is spawned, and fruit comes from above where it came from a portal.
rt::Value withoutKind(rt::Value level, const std::string& kind);

}  // namespace test
