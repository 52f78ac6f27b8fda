#pragma once
#include "features/store/AbstractStoreObject.h"

namespace game::HeistKeepPlayingUtil {

// The present price for playing on. It rises each time, and players who ever paid with money have their own
// list of prices. None if the store lacks the item.
std::optional<AbstractStoreObject> getStoreItem();

}  // namespace game::HeistKeepPlayingUtil
