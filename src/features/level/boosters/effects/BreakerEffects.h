#pragma once
#include "features/level/boosters/effects/BoosterAnimationEffect.h"

namespace game {

// A tool that runs along a line. The pieces are hit one by one as it passes.
class LineBreakerEffect : public BoosterAnimationEffect {
protected:
    struct Wake {
        std::vector<rt::Name> bursts, christmasBursts;
        rt::Name trail, christmasTrail;
        rt::Point way;
        double seconds;
    };
    LineBreakerEffect(GameView& board, Act act, Wake wake)
        : BoosterAnimationEffect(board, std::move(act)), _wake(std::move(wake)) {}

private:
    void playBurst() override;
    void updateParticle();

    Wake _wake;
};

// The tugboat.
class RowBreakerEffect : public LineBreakerEffect {
public:
    explicit RowBreakerEffect(GameView&);
};

// The lighthouse.
class ColumnBreakerEffect : public LineBreakerEffect {
public:
    explicit ColumnBreakerEffect(GameView&);
};

// The mallet. Until it strikes, a trembling copy covers the piece.
class SingleBlockBreakEffect : public BoosterAnimationEffect {
public:
    explicit SingleBlockBreakEffect(GameView&);

private:
    void setupEffect() override;
    void shoot() override;
    void playBurst() override;

    rt::Weak<rt::Container> _copy;
};

}  // namespace game
