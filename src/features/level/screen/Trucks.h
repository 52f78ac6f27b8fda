// STAND-IN
// The trucks bring their gifts unseen.
#pragma once
#include "runtime/display/Container.h"

namespace game {

// Brings the gifts of a win streak across the level screen.
class GamescreenTruck : public rt::Object {
public:
    static constexpr rt::Name NAME = "GamescreenTruck";

    void startTruck() {}
    void sendRainbow(int /*column*/, int /*row*/, double /*delay*/) {}
};

class TrucksView : public rt::Object {
public:
    static constexpr rt::Name NAME = "TrucksView";
    void sendMoves(rt::Point /*to*/) {}
};

}  // namespace game
