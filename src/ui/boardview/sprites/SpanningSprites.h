// Sprites that reach beyond their cell, or join up with their neighbours. One that covers several cells
// stands in the top left one.
#pragma once
#include "ui/boardview/sprites/MatchSprite.h"

namespace game {

class CollectTargetSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
};

// Of the four pieces of a donut or a plate of brownies, the first one draws it all.
class Blocker2x2Sprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
};

class ColorPieSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    void showWork() override { flinch(); }

private:
    void setSprite(rt::Container& into) const override;
};

class ObjectSpinnerSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

    void showWork() override;

private:
    void setSprite(rt::Container& into) const override;
};

// Railings and vines, on the sides of a cell.
class ThinWallSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

    bool followsTheBoard() const override { return true; }

private:
    void setSprite(rt::Container& into) const override;
};

// A stretch of belt or stream: straight, or bent if it is fed from the side.
class DirectionalGameObjectSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
    Direction arrivingDirection(Direction leaving) const;
};

// Where a belt goes under the board, or comes up again.
class WrapSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
};

// Head, body and tail, each turned towards the parts that it is joined to.
class SnailSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
};

}  // namespace game
