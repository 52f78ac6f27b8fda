#pragma once
#include "data/Value.h"

#include <map>
#include <string>

namespace test {

// Small levels by name, such as "belts". Each has one kind of piece, or a few that belong together.
std::map<std::string, rt::Value> pieceLevels();

rt::Value plainLevel();    // a level of the same size with nothing but fruit
rt::Value busiestLevel();  // more pieces at once than a designer would use

}  // namespace test
