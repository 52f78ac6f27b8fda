#pragma once
#include "runtime/display/Container.h"

namespace game {

// The star for one move that is left after a win. It flies in an arc from the counter of moves to a fruit,
// which then becomes a special piece. The star sends COMPLETE on arrival, and removes itself.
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
