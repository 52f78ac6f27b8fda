// Sprites that reach beyond their cell, or join up with their neighbours. One that covers several cells
// stands in the top left one.
#pragma once
#include "ui/boardview/sprites/MatchSprite.h"

namespace game {

// It shimmers through the ice that covers it, inside a golden line.
class CollectTargetSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

    int frontLayer() const override { return Layer::OBSTRUCTIONS + 1; }

protected:
    Cell size() const;
    std::string shapeSuffix() const;
    rt::Image& createImage(rt::Container& into, std::string_view textureName) const;
    void setSprite(rt::Container& into) const override;

private:
    std::string getTextureNameFromData() const;
    void startIdling(rt::Container& pictures) override;
    bool drawFront(rt::Container& into) const override;
    float frontAlpha() const override { return 1; }
};

// Has arrows for the direction in which it will go off.
class RocketPopSprite : public CollectTargetSprite {
public:
    using CollectTargetSprite::CollectTargetSprite;

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container&) override {}
};

// The runner in his hiding place, of which nothing shows through.
class KRZDSprite : public CollectTargetSprite {
public:
    using CollectTargetSprite::CollectTargetSprite;

private:
    void setSprite(rt::Container& into) const override;
    bool drawFront(rt::Container&) const override { return false; }
};

// A floor that shows its rings, with blades and a light in the middle.
class ObjectSpinnerSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

    void showWork() override { spin(); }
    void spin();
    void resetLight() { setLight(false); }

private:
    void setSprite(rt::Container& into) const override;
    void setLight(bool on);
};

// Railings on the sides of a cell.
class ThinWallSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
};

// It grows in when it is drawn. Where it has yet to grow, only the editor shows it.
class VineSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

    std::string editorText() const override { return std::to_string(model().data["index"].asInt()); }

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
};

// A stretch of belt or stream: straight, or bent if it is fed from the side. A glow runs down a stream.
class DirectionalGameObjectSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
    rt::Image& addStretch(rt::Container& into, std::string_view suffix) const;
    Direction fedFrom(Cell) const;  // direction of pieces that enter; NONE at a track's start
    int tilesUpstream() const;
};

// Where a belt goes under the board, or comes up again.
class WrapSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

    std::string editorText() const override { return linkNumber(); }

private:
    void setSprite(rt::Container& into) const override;
};

class SnailHeadSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
};

// The body and the tail, turned towards the parts that they are joined to.
class SnailBodySprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
};

}  // namespace game
