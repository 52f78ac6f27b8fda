#pragma once
#include "data/Value.h"

#include <map>
#include <string>

namespace test {

// A small level for each kind of piece, by a name such as "cherry_bomb".
std::map<std::string, rt::Value> pieceLevels();

rt::Value plainLevel();    // a level of the same size with nothing but fruit
rt::Value busiestLevel();  // more pieces at once than a designer would use

}  // namespace test
