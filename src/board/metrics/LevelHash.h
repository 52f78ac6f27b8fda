#pragma once
#include <string>

namespace rt {
class Value;
}

namespace game {

struct LevelDef;

// Tells the analytics which version of a level was played. The hashes of different releases are compared, so
// the format of the hashed text must never change.
std::string levelHash(const LevelDef&);
std::string toStableJson(const rt::Value&);

}  // namespace game
