// Sprites that show a count: how much of the piece is left, or how much it holds.
#pragma once
#include "ui/boardview/sprites/MatchSprite.h"

namespace game {

// A block consists of four pieces. The top left piece, its master, draws the whole block.
class Blocker2x2Sprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    void takeHit(const happened::Hit&) override;
    void showDebris() override {}
    double act(happened::Acted::Kind) override;

protected:
    bool isMaster() const { return model().data.asInt() > 0; }
    virtual void playParticles(int explodeCount, bool gone) = 0;  // called on the master only
    void burstAt(rt::Point inBlock, std::initializer_list<rt::Name> presets) const;
};

// Shows a brownie for each hit that is left.
class BrowniePlateSprite : public Blocker2x2Sprite {
public:
    using Blocker2x2Sprite::Blocker2x2Sprite;

    static void addChips(rt::Container&, int count);  // a plate with `count` brownies

private:
    void setSprite(rt::Container& into) const override;
    void playParticles(int explodeCount, bool gone) override;
};

// Shows one star fewer than the hits that are left.
class DonutSprite : public Blocker2x2Sprite {
public:
    using Blocker2x2Sprite::Blocker2x2Sprite;

private:
    void setSprite(rt::Container& into) const override;
    void playParticles(int explodeCount, bool gone) override;
};

class ColorPieSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    void takeHit(const happened::Hit&) override;

private:
    void setSprite(rt::Container& into) const override;
    void changedFrom(const PieceLook& before) override { playParticles(model().variant & ~before.variant); }
    void playParticles(unsigned slices) const;
};

// Shows one more gem after each hit, and throws all of them when it is full.
class BatterySpawnerSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

private:
    void setSprite(rt::Container& into) const override;
};

class CherryBombSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    std::string editorText() const override { return linkNumber(); }

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
};

// Shows the number of moves until it hatches.
class SnailShellSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    void enterPlay() override;

private:
    void setSprite(rt::Container& into) const override;
};

}  // namespace game
