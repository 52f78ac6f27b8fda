#pragma once
#include "data/Value.h"

namespace test {

rt::Value possessions();  // what the player has: name -> count

}  // namespace test
