#pragma once
#include "runtime/display/Container.h"
#include "runtime/display/FrameClip.h"
#include "ui/boardview/sprites/components/ViewComponent.h"

#include <set>

namespace game {

// Flip-book pictures over a piece, each made of the textures with one "prefix":
//
// - The main reel plays according to its "style": "looping", "stay" (once, and remains), "spawn" (once) or
// "explode" (once for each hit).
// - "layered" is a list of reels; each hit adds the next one to the piece.
// - "stages" is {hits: reel}; each is played once, when the piece has taken that number of hits.
class FrameReelComponent : public ViewComponent {
public:
    using ViewComponent::ViewComponent;

    // Replaces the main reel with `data`: {"prefix", "fps", "scale"}.
    void initForBreaker(PieceData data, rt::Name style);
    void cloneView(rt::Container&) const;  // only the pictures that stay on the piece

    void initView() override;
    void explode(int explodeCount) override;

private:
    void build() override;
    void ending() override;
    void activeChanged() override;

    rt::Ref<rt::FrameClip> makeReel(PieceData record, double usualFps) const;
    rt::Ref<rt::FrameClip> makeCentredReel(PieceData record);
    void setMainReel(rt::Ref<rt::FrameClip>);
    void hideWhenComplete(rt::FrameClip&);
    void playStage();
    rt::Point offset() const;

    rt::Name _style;
    rt::Ref<rt::Container> _reels;
    rt::Ref<rt::FrameClip> _mainReel;
    std::vector<rt::Ref<rt::FrameClip>> _layerReels;
    std::set<int> _stagesShown;
    double _pendingDelay = 0;
    bool _skipStage = false;
    rt::Scope _waiting{*this};
};

}  // namespace game
