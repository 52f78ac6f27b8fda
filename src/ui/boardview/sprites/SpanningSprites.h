// Sprites that reach beyond their cell, or join up with their neighbours. A piece that covers several cells
// is stored in its top left cell.
#pragma once
#include "ui/boardview/sprites/MatchSprite.h"

namespace game {

// A buried target. It shimmers through the ice that covers it, inside a golden outline.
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

// A buried rocket, with arrows that show which lines it will clear.
class RocketPopSprite : public CollectTargetSprite {
public:
    using CollectTargetSprite::CollectTargetSprite;

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container&) override {}
};

// The runner in his hiding place. Unlike other buried targets, he does not shimmer through his cover.
class KRZDSprite : public CollectTargetSprite {
public:
    using CollectTargetSprite::CollectTargetSprite;

private:
    void setSprite(rt::Container& into) const override;
    bool drawFront(rt::Container&) const override { return false; }
};

// The turntable: a floor with rings, and blades and a light in the middle.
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

// One cell of a vine, which grows in when it appears. Before that, only the editor shows it.
class VineSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

    std::string editorText() const override { return std::to_string(model().data["index"].asInt()); }

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
};

// One tile of a belt or stream, straight or bent. On a stream, a glow runs downstream.
class DirectionalGameObjectSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
    rt::Image& addStretch(rt::Container& into, std::string_view suffix) const;
    Direction fedFrom(Cell) const;  // the direction in which pieces move into it; NONE at a track's start
    int tilesUpstream() const;
};

// The place where a belt goes under the board, or comes up again.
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
