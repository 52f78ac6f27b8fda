#pragma once
#include "features/store/AbstractStoreObject.h"

namespace game::HeistKeepPlayingUtil {

// What the player would pay now to play on: dearer each time, by another list for those who ever paid with
// money. None if the store does not have it.
std::optional<AbstractStoreObject> getStoreItem();

}  // namespace game::HeistKeepPlayingUtil
