#pragma once
#include "board/stage/Happening.h"
#include "runtime/core/Object.h"

#include <span>

namespace game {

class GameSprite;
class GameView;
class SpringTargetSprite;

// Turns the happenings of a pass into animations. Each `show` starts one, and returns how many seconds the
// board must wait for it; anything that runs longer is only decoration.
class PassPlayer : public rt::Object {
public:
    explicit PassPlayer(GameView& view) : _view(view) {}

    void play(std::span<const Happening>);

private:
    double startOf(const Happening&) const;
    template <class What> void queue(double time, const What&);

    double show(const happened::Added&);
    double show(const happened::Moved&);
    double show(const happened::SwapFailed&);
    double show(const happened::Hit&);
    double show(const happened::Changed&);
    double show(const happened::Acted&);
    double show(const happened::ModifierHit&);
    double show(const happened::Morphed&);
    double show(const happened::Removed&);
    double show(const happened::Blast&);
    double show(const happened::Flight&);
    double show(const happened::Sound&);
    double show(const happened::Effect&);
    double show(const happened::Shuffling&);
    double show(const happened::Undone&);
    double show(const happened::Shaken&);

    double bearSpecial(GameSprite&);
    double throwBySpring(GameSprite&);
    void slideCopyOut(const GameSprite&, Cell beyond);
    double gather(GameSprite&, Cell towards);
    double pop(GameSprite&, const happened::Hit&, double holdSeconds);
    double holdOf(const happened::Hit&) const;
    double secondsOfBeamsFrom(const PieceLook&) const;
    SpringTargetSprite* targetOf(const GameSprite& spring) const;
    bool isSwiped(ObjectId) const;
    bool survives(ObjectId) const;  // true if it is still on the board after this pass
    double secondsUntilLandedOn(const GameSprite&) const;
    BreakType cargoOf(const happened::Flight&) const;

    GameView& _view;
    std::span<const Happening> _pass;  // valid until the board is told that the pass was shown
};

}  // namespace game
