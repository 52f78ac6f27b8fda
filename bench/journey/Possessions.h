// What the player has, as the journey reports it.
#pragma once
#include "data/Value.h"

namespace journey {

rt::Value possessions();

}  // namespace journey
