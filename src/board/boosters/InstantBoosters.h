// The boosters that need no aim. On a busy board the shuffle and the detonator do nothing, and the player
// keeps them.
#pragma once
#include "board/boosters/AbstractBooster.h"
#include "board/stage/BoardListener.h"

namespace game {

class PlusExtraMovesBooster : public AbstractBooster {
public:
    using AbstractBooster::AbstractBooster;

private:
    void execute() override;
};

// The shuffle is used up even if no order of the pieces allows a move; the level is then lost.
class ShuffleBooster : public AbstractBooster, private BoardListener {
public:
    using AbstractBooster::AbstractBooster;
    void dispose() override;

private:
    void execute() override;
    void onShuffleComplete() override { report(Outcome::Used); }
};

// Sets off every special piece; cancelled when there is none.
class BonusDetonator : public AbstractBooster {
public:
    using AbstractBooster::AbstractBooster;
    void onEffectComplete() override;

private:
    void execute() override;
};

// Cancelled when there is no move to take back.
class UndoMoveBoosterSpammable : public AbstractBooster {
public:
    using AbstractBooster::AbstractBooster;
    bool isSpammable() const override { return true; }

private:
    void doSpamEffect() override;
};

}  // namespace game
