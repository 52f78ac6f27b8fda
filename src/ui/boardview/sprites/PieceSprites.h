// Sprites for pieces of one cell that are drawn or animated in a special way.
#pragma once
#include "ui/boardview/sprites/MatchSprite.h"
#include "ui/boardview/sprites/SpecialSprite.h"

namespace game {

// Definitions of pieces use these two names, but neither sprite needs a class of its own.
using ButterflySprite = SpecialSprite;
using MatchDoublerSprite = MatchSprite;

class PortalSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    bool isInlet() const;
    void setSprite(rt::Container& into) const override;
    std::string editorText() const override;
    rt::Point editorTextOffset() const override;
};

// Visible only in the editor.
class SpawnerSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
    std::string editorText() const override;
    rt::Point editorTextOffset() const override;
};

class ColorChangerSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
};

class PumpkinSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

private:
    void setSprite(rt::Container& into) const override;
};

class DiscoSquareSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

private:
    void setSprite(rt::Container& into) const override;
};

// The spawner is drawn at full size in a hole, and small in a playable cell, where it would hide a fruit.
class SnailShellSpawnerSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

private:
    void setSprite(rt::Container& into) const override;
};

class SpinachCannonSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    void enterPlay() override;
    void telegraph();  // rocks until stopShake, to announce that it fires after the next move
    void stopShake();

private:
    void changedFrom(const PieceLook& before) override;
    std::string editorText() const override;
};

class SpringTargetSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    void flipVisibility();
    bool lit() const { return _lit; }

private:
    void setSprite(rt::Container& into) const override;
    std::string editorText() const override;

    bool _lit = false;
};

class SpringSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    void springEffect(rt::Weak<SpringTargetSprite> target);  // does nothing if it is still bouncing

private:
    void setSprite(rt::Container& into) const override;
    std::string editorText() const override;

    bool _bouncing = false;
};

class PathCharacterSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    void showWork() override;  // glows for a while after a step

private:
    rt::Weak<rt::Image> _glow;
};

// A tile of the boss battle, in the colours of its owner.
class ControllableSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

    void showWork() override;  // flips over to its new owner
    void animate(std::string_view controlledBy);

private:
    void build() override;
    void setSprite(rt::Container& into) const override;
    void showOwner();

    rt::Weak<rt::DisplayObject> _flip;
    std::uint8_t _shownOwner = 0;
};

}  // namespace game
