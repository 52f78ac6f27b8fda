#pragma once
#include "data/Name.h"

namespace game {

// The show after a win. It is drawn before the level loads, so that only its own armature is needed.
enum class FanfareKind { None, RaskoDance, VessaDance, TarvoldDance, BibboDance, DiscoBall };

FanfareKind drawFanfare(rt::Name levelMode);
rt::Name armatureOf(FanfareKind);

}  // namespace game
