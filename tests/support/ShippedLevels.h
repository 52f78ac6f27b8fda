#pragma once
#include "data/Value.h"

#include <map>

namespace test {

// The records of content/levels as they stand, unpacked.
rt::Value shippedLevel(int id);            // of a world
std::map<int, rt::Value> shippedLevels();  // those of the pools too

rt::Value levelsIn(const std::string& file);  // by id

}  // namespace test
