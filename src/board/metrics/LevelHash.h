#pragma once
#include <string>

namespace rt {
class Value;
}

namespace game {

struct LevelDef;

// Tells the analytics which version of a level was played. Reports of other releases are compared with it, so
// the text that is hashed must never change its form.
std::string levelHash(const LevelDef&);
std::string toStableJson(const rt::Value&);

}  // namespace game
