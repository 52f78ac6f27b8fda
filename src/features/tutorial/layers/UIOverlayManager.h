// The dim layer of a tutorial
//
// Steps uncover objects by name and cells by position, and these add up until "hideOverlay". Each
// "showOverlay", and each change of the screen, builds everything again on top of the stage: the dim layer,
// the objects lifted above it, the hand, the buttons and the narration. Popups that open later cover it.
//
// The layer blocks every touch outside the uncovered objects and cells. While the object that the player
// should tap is missing, the layer does not darken the screen, but still blocks all touches. Two rules ensure
// that the player never gets stuck:
// - When there has been nothing to tap for HOPE_SECONDS, the whole tutorial ends.
// - A layer without a button gets "skip" after PATIENCE_SECONDS.
#pragma once
#include "features/tutorial/layers/OverlayHoles.h"
#include "features/tutorial/layers/OverlayType.h"

namespace game {

class UIOverlay;
class UIOverlayHighlight;

class UIOverlayManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "UIOverlayManager";
    static constexpr double PATIENCE_SECONDS = 15;
    static constexpr double HOPE_SECONDS = 4;  // how long to wait for a missing target
    static UIOverlayManager& instance();

    bool canSwipeObjects(Cell from, Cell to) const;
    void invalidate();
    void reset();

    const std::string& type() const { return _holes.options.type; }
    const UIOverlay* dimLayer() const;

    bool _allowSettings = false;  // the settings of a level can be opened during a tutorial

private:
    void build() override;
    void ending() override { reset(); }
    void showOverlay(const rt::Value& param);
    void hideOverlay();
    void addHole(const rt::Value& param);
    void animateArrow(const rt::Value& param);
    void pointAtAvatar(std::string_view name, std::string_view text);
    void followTheStage();

    bool flag(std::string_view key) const { return _param[key].toBool(); }
    void takeDown();
    void liftHighlights(UIOverlayHighlight&);
    void addGlow(hole::Holes);
    rt::Ref<rt::DisplayObject> makeHand();
    void addButtons(const OverlayType&, bool showsSomething);
    bool isUnderPopups() const;
    void comeBackOverThePopupBelow();
    bool leadsOn(const hole::Holes&) const;
    bool awaitsItsTarget(const OverlayType&, const hole::Holes&) const;
    bool hasMovedOn(const hole::Holes& now) const;
    void watchTheTarget();

    OverlayHoles _holes;
    rt::Value _param;  // of the latest "showOverlay"
    float _continueOffset = 0, _tapTextOffset = 0;
    double _lostSeconds = 0;                  // how long the player has had nothing to tap
    rt::Weak<rt::DisplayObject> _popupBelow;  // the popup at which the tutorial points

    rt::Ref<UIOverlay> _dimLayer;
    // What invalidate() shows besides `_dimLayer`: the hand, the glows, and the layer that "use_negative"
    // adds, which is dark only where `_dimLayer` has holes.
    std::vector<rt::Weak<rt::DisplayObject>> _besideIt;
    std::vector<rt::Weak<rt::DisplayObject>> _hiddenPieces;
    rt::Weak<rt::DisplayObject> _arrow;
    rt::Value _arrowParam;
    rt::Scope _built{*this}, _settling{*this};
};

}  // namespace game
