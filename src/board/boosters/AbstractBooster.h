// The tools that a player takes from the bar
//
// A booster is made when the player takes it. Until it is disposed, the player cannot swipe and gets no hint.
// Some act at once (`execute`), the others wait for a tap. A booster with an effect on screen passes itself
// to the BoosterStage, which calls back twice: `playBurst` at the moment when the pieces are hit, and
// `onEffectComplete` when the effect is over. A stage without graphics does both at once, so automated games
// use the same rules.
//
// A booster reports its end once, as used or as cancelled, unless it is disposed first. Only a used one is
// taken from the player's stock. Its hits make an ordinary pass of the board, after which the pieces fall as
// after a move; but no move is counted.
#pragma once
#include "board/boosters/BoosterType.h"
#include "board/model/Cell.h"

#include <memory>

namespace game {

class AbstractBooster;
class Board;
class GameObject;

// Owns the booster and shows its effects. It must not destroy the booster within one of these calls.
class BoosterStage {
public:
    virtual void onBoosterStart() {}
    virtual void onBoosterTap() {}
    virtual void onComplete() = 0;
    virtual void onCancel() = 0;

    virtual void playEffect(AbstractBooster&, const GameObject& origin);
    virtual void playDetonation(AbstractBooster&);
    virtual void playSwap(AbstractBooster&, const GameObject& first, const GameObject& second);
    virtual void mark(const GameObject*) {}  // the first of two pieces to swap; null removes the mark

protected:
    ~BoosterStage() = default;
};

class AbstractBooster {
public:
    static std::unique_ptr<AbstractBooster> create(rt::Name type, Board&,
                                                   BoosterStage&);  // null for an unknown type

    AbstractBooster(Board&, BoosterStage&);
    AbstractBooster(const AbstractBooster&) = delete;
    virtual ~AbstractBooster() = default;

    void start() { isSpammable() ? doSpamEffect() : execute(); }
    virtual void onTap(Cell) {}
    virtual void playBurst() {}
    virtual void onEffectComplete() {}
    virtual void dispose();  // ends the booster, even in the middle of an effect; the player can swipe again
    virtual void forceComplete() {}
    virtual bool isSpammable() const { return false; }

    rt::Name type;
    bool activated = false;  // the booster has begun to act, and cannot be put back

protected:
    virtual void execute() {}
    virtual void doSpamEffect() {}

    void beginEffect();
    void resettle();                  // settles the board only once, as some pieces act each time it settles
    bool boardIsAsItWasLeft() const;  // false if the round ended or pieces move
    enum class Outcome { Used, Cancelled };
    void report(Outcome);

    Board& _board;
    BoosterStage& _stage;

private:
    bool _over = false, _resettled = false;
};

}  // namespace game
