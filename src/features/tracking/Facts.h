// What several of the tracking hooks need.
#pragma once
#include "data/Value.h"

namespace game {

struct LevelDef;

namespace tracking {

bool isEndOfContent(const LevelDef*);  // the level belongs to the event for those who have beaten all others
rt::Value helicopterOffer();           // {sku, price, discount}; absent until there has been one

}  // namespace tracking
}  // namespace game
