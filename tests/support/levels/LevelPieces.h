// Which kinds of piece a level has, and what it would be without one of them.
//
// A kind takes in whatever only makes sense with it: a pumpkin its vines, a belt its ends. It is called by
// the type of its main piece. Fruit, the outline and what a mode is played with (dirt, a path, the boss's
// tiles) are no kinds.
#pragma once
#include "data/Value.h"

#include <set>
#include <string>

namespace test {

std::set<std::string> kindsIn(const rt::Value& level);

// Those that no goal asks for.
std::set<std::string> kindsToMiss(const rt::Value& level);

// A blocker or a placed special piece becomes a fruit of any colour, tiles and walls go, a lock opens,
// nothing more of the kind is spawned, and fruit comes from above where it came from a portal.
rt::Value withoutKind(rt::Value level, const std::string& kind);

}  // namespace test
