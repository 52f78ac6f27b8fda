#pragma once
#include "runtime/core/Object.h"
#include "runtime/display/DisplayObject.h"

namespace game {

class PresetKeys;

// When a level begins, the streak's truck drives across the dimmed screen and throws its gifts at their
// targets, which are points in `GameView::particleField()`. Without a truck on the screen, nothing is thrown.
class GamescreenTruck : public rt::Object {
public:
    static constexpr rt::Name NAME = "GamescreenTruck";
    static constexpr double PASS_SECONDS = 1.3;
    static GamescreenTruck& instance();

    void startTruck();
    void sendRainbow(rt::Point target);
    void sendMoves(rt::Point target);

private:
    void dimScreen();
    void deliver(rt::Point target, PresetKeys trail, PresetKeys bursts, rt::Name sound);

    rt::Weak<rt::DisplayObject> _truck;
};

}  // namespace game
