#pragma once
#include "runtime/display/Container.h"

namespace game {

// One star of a won level. It pops up at the counter of moves, spins along an arc and bursts on its piece. It
// sends COMPLETE when the piece may change, and removes itself.
class EndGameBonusEffect : public rt::Container {
public:
    // Returns the seconds until COMPLETE.
    double start(rt::Point from, rt::Point to, rt::Weak<rt::DisplayObject> piece);

private:
    void fly(rt::Point to, double seconds);
    void finish();

    rt::DisplayObject* _star = nullptr;
    rt::Weak<rt::DisplayObject> _piece;
};

}  // namespace game
