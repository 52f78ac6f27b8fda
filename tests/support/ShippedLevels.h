#pragma once
#include "data/Value.h"

#include <map>

namespace test {

// The records of levels as the files in content/levels have them, not the packed ones.
rt::Value shippedLevel(int id);            // a level of one of the worlds
std::map<int, rt::Value> shippedLevels();  // also those for events

rt::Value levelsIn(const std::string& file);  // by id

}  // namespace test
