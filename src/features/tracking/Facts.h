// Helpers that several of TrackingManager's files in this folder share.
#pragma once
#include "data/Value.h"

namespace game {

struct LevelDef;

namespace tracking {

bool isEndOfContent(const LevelDef*);  // true for levels of the event for players who have won every level
rt::Value helicopterOffer();           // {sku, price, discount}; absent if there was none yet

}  // namespace tracking
}  // namespace game
