#pragma once
#include "ui/boardview/sprites/GameSprite.h"

namespace game {

class GameView;

// Shows a shuffle as a cocktail shaker: it drops onto the board, swallows the pieces, shakes, tips over and
// pours them into their new cells. It removes itself. Only copies fly; the real sprites are hidden meanwhile.
class ShuffleEffect : public rt::Container {
public:
    static double totalDuration(int pieces);  // seconds for which the message about it should stay

    explicit ShuffleEffect(GameView&);

    double start();  // returns the seconds until the shaker is gone

private:
    struct Piece {
        rt::Weak<GameSprite> sprite;
        rt::DisplayObject* copy = nullptr;
    };

    void build() override;
    void flyIn();
    void shake();
    void fallApart();
    void fade();
    void complete();
    double flyingInSeconds() const;
    double flyingOutSeconds() const;

    rt::Rect _boardArea;
    std::vector<Piece> _pieces;
    rt::Container *_holder = nullptr, *_jar = nullptr, *_inside = nullptr;
    rt::Image *_back = nullptr, *_front = nullptr, *_lid = nullptr;
    rt::Size _jarSize;
};

}  // namespace game
