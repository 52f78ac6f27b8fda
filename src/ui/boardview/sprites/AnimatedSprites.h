// Sprites with animations of their own.
#pragma once
#include "ui/boardview/sprites/MatchSprite.h"

namespace game {

// The piece sways in a glow, and three rings orbit it. The rings are hidden while it is in a chamber.
class DoubleRainbowBoostSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    void setRingsVisibility(bool);

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
    void changedFrom(const PieceLook&) override;
    void addRings(rt::Container&);
    void addSquash(rt::DisplayObject&, double startTime, double duration = 1.25, float smallScale = 0.97f,
                   float largeScale = 1.03f);
    void addTilt(rt::DisplayObject&, double startTime, double duration = 1.25, float fromRot = 0,
                 float toRot = -0.3490658503988659f);

    rt::Weak<rt::Container> _rings;
};

// Swappers come in numbered pairs. Those with odd numbers and those with even numbers look different.
class PieceSwapperSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    std::string editorText() const override { return linkNumber(); }

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
};

// Trembles from the moment it is set off until it splashes, even while it falls.
class SplasherSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    double act(happened::Acted::Kind) override;

private:
    double squash();

    rt::Scope _trembling{*this};
};

// The sprite of creep, which swells up when it appears.
class AppearSprite : public MatchSprite {
public:
    static constexpr double DELAY = 0.1, DURATION = 0.3, tweenDuration = DELAY + DURATION;
    using MatchSprite::MatchSprite;

    void enterPlay() override;
};

// Adds an animated picture, chosen by the number of hits that the piece has taken. The piece's "sprite_class"
// lists the pictures: "effects": {"0": texture, "1": texture}.
class TweenImageSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    bool setProperty(rt::Name key, PieceData) override;

protected:
    virtual void animate(rt::DisplayObject& effect) = 0;

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
    rt::Name effectTexture() const;

    PieceData _effects;
};

class TweenImageFloatingSprite : public TweenImageSprite {
public:
    using TweenImageSprite::TweenImageSprite;

private:
    void animate(rt::DisplayObject& effect) override;
};

class TweenImageAlphaSprite : public TweenImageSprite {
public:
    using TweenImageSprite::TweenImageSprite;

private:
    void animate(rt::DisplayObject& effect) override;
};

}  // namespace game
