// STAND-IN
// The helpers at the edge of the level screen never come out.
#pragma once
#include "runtime/display/Container.h"

namespace game {

class LemurElement : public rt::Container {
public:
    void tryToComeOut(int /*movesLeft*/) {}
};

class SpeedKingElement : public rt::Container {};

}  // namespace game
