// Helpers for several of the tracking hooks.
#pragma once
#include "data/Value.h"

namespace game {

struct LevelDef;

namespace tracking {

bool isEndOfContent(const LevelDef*);  // true for levels of the event after the last level
rt::Value helicopterOffer();           // {sku, price, discount}; absent if there was none yet

}  // namespace tracking
}  // namespace game
