#pragma once
#include "features/level/popups/LevelResult.h"
#include "features/level/popups/shared/LevelPopup.h"

namespace game {

class PrizeWheel;

// The wheel after the hard node of an event's map. It only multiplies the level's score.
class BonusMultSpinner : public LevelPopup {
public:
    static constexpr rt::Name NAME = "BonusMultSpinner";

    explicit BonusMultSpinner(LevelResult result)
        : LevelPopup(NAME, "halloween_spin_hard", result.level, BackKey::Ignored),
          _result(std::move(result)) {}

    // The last spin's multiplier, for the popup that shows the score. Each call resets it to 1.
    static double getResetMultiplier();

private:
    void bind(rt::Binder&) override;
    void init() override;
    void spin();
    void claim(double multiplier) const;
    void advance(double seconds);
    void showResult();
    void showScore(double);

    LevelResult _result;
    std::size_t _slice = 0;
    double _speed = 0, _turned = 0, _secondsOwed = 0;
    rt::Handle _spinning;

    PrizeWheel* _wholeWheel = nullptr;
    ContainerButton* _spinButton = nullptr;
    rt::TextField *_rizuz_header = nullptr, *_finalScoreTF = nullptr;
    rt::Container* _rewardContainer = nullptr;
    std::array<rt::DisplayObject*, 3> _resultImages{};
};

}  // namespace game
