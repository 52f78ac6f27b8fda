#pragma once
#include "runtime/text/TextFormat.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

class Board;

// Shows the moves that are left, and the stars. If the score decides the stars, it fills a meter. If the
// number of the attempt decides them, the stars that a win would bring are shown.
class Scoreboard : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "Scoreboard";
    explicit Scoreboard(Board& board)
        : UIBuilderUIElement(NAME, "moves_counter", Scaling::ToParent), _board(board) {}

    void showScore(int);
    void showMoves(int left);
    rt::DisplayObject& movesLeft() const { return *_movesLeft; }  // moves fly to and from here

    // The angle of the meter: EMPTY_ANGLE without points, 1 and 0.6 at the first two stars, 0 at the third.
    static constexpr float EMPTY_ANGLE = 1.53f;
    static float meterAngle(int score, std::span<const int> thresholds);

private:
    void bind(rt::Binder&) override;
    void build() override;

    void showMeter(float angle);
    void lightStars(int count);
    void popMoves();
    void pulse();
    void showPlusExtraMovesEffect(const rt::Value&);

    Board& _board;
    std::array<rt::DisplayObject*, 3> _starsFilled{};
    rt::TextField* _movesLeft = nullptr;
    rt::TextField* _levelText = nullptr;
    rt::DisplayObject* _fillBar = nullptr;
    rt::DisplayObject* _progressContainer = nullptr;
    rt::DisplayObject* _levelScoreBackground0 = nullptr;
    rt::DisplayObject* _levelScoreBackground1 = nullptr;
    rt::Container* _starsAtStake = nullptr;
    rt::TextFormat _calmFormat;
    float _initialScale = 1, _fullWidth = 0, _angle = EMPTY_ANGLE;
};

}  // namespace game
