#pragma once
#include "features/store/AbstractStoreObject.h"

namespace game::HeistKeepPlayingUtil {

// The current price for playing on after the trap. It rises each time, and players who ever paid with real
// money have their own list of prices. No value if the store does not have the item.
std::optional<AbstractStoreObject> getStoreItem();

}  // namespace game::HeistKeepPlayingUtil
