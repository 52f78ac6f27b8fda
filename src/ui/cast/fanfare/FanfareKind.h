#pragma once
#include "data/Name.h"

namespace game {

// The show after a win. It is chosen before the level loads, so only the armature of that show is loaded.
enum class FanfareKind { None, RaskoDance, VessaDance, TarvoldDance, BibboDance, DiscoBall };

FanfareKind drawFanfare(rt::Name levelMode);
rt::Name armatureOf(FanfareKind);

}  // namespace game
