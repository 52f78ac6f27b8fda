#pragma once
#include "board/boosters/AbstractBooster.h"

namespace test {

// Holds one booster at a time on a board without graphics, and counts how each ended.
class Hand : private game::BoosterStage {
public:
    enum class Effects { AtOnce, StepByStep };
    explicit Hand(game::Board& board, Effects effects = Effects::AtOnce) : _board(board), _effects(effects) {}
    virtual ~Hand() = default;

    Hand& take(rt::Name type);  // first puts back the booster that it holds
    Hand& tap(int x, int y);
    Hand& putBack();
    Hand& step();  // plays the next part of the effect: first its burst, then its end

    bool holding() const { return _holding; }
    bool activated() const { return _holding && _booster->activated; }

    int used = 0, cancelled = 0;
    bool marking = false;

private:
    void onComplete() override;
    void onCancel() override;
    void playEffect(game::AbstractBooster&, const game::GameObject&) override { play(); }
    void playDetonation(game::AbstractBooster&) override { play(); }
    void playSwap(game::AbstractBooster&, const game::GameObject&, const game::GameObject&) override {
        play();
    }
    void mark(const game::GameObject* piece) override { marking = piece; }
    void play();

    game::Board& _board;
    Effects _effects;
    std::unique_ptr<game::AbstractBooster> _booster;
    bool _holding = false;
    int _stepsLeft = 0;
};

}  // namespace test
