#pragma once
#include "data/Value.h"

#include <map>

namespace test {

// The records of content/levels as they stand, unpacked.
rt::Value shippedLevel(int id);            // a level of one of the worlds
std::map<int, rt::Value> shippedLevels();  // includes those of the pools

rt::Value levelsIn(const std::string& file);  // by id

}  // namespace test
