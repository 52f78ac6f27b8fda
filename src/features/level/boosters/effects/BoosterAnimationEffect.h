#pragma once
#include "board/model/Cell.h"
#include "runtime/display/Container.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace rt {
class Armature;
}

namespace game {

class GameView;

// A booster's animation, which plays in the board's effects layer. It sends BURST when the pieces must be
// hit, and COMPLETE at its end. Disposing it cancels the rest.
class BoosterAnimationEffect : public rt::Container {
public:
    static constexpr rt::Message<> BURST{"burst"};

    // The tool rises from below, flies to the cell and does its work. Returns false if its rig is missing;
    // the pieces are then hit at once.
    bool start(Cell origin);

protected:
    struct Act {
        rt::Name booster, loop, shot, sound;
        double soundAt;
        float spin;  // radians, while it rises
        rt::Ease rise;
        bool rightsItself;  // turns upright while it flies to the cell
    };
    explicit BoosterAnimationEffect(GameView& board, Act act = {}) : _board(board), _act(std::move(act)) {}

    virtual void setupEffect() {}
    virtual void shoot() { playBurst(); }  // called when the tool arrives and its last animation begins
    virtual void playBurst() { send(BURST); }
    void playSound(rt::Name) const;
    void exitComplete() { send(rt::COMPLETE); }
    void burst(PresetKeys) const;  // at the origin

    GameView& _board;
    Cell _cell;
    rt::Point _origin;

private:
    void init();
    void fly();
    void animationComplete() { exitComplete(); }

    Act _act;
    rt::Armature* _armature = nullptr;
};

}  // namespace game
