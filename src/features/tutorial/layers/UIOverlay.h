#pragma once
#include "features/tutorial/layers/HoleShapes.h"
#include "runtime/display/Container.h"

namespace game {

// A tutorial's dim layer, drawn once into one texture. It blocks every touch outside its clickable holes. It
// uses the stage's coordinates; its buttons are children of the stage, beside it.
class UIOverlay : public rt::Container {
public:
    static constexpr std::string_view CLOSE_BUTTON = "tutorial_skip";
    enum class Dark { AroundHoles, OnlyHoles };
    UIOverlay(const rt::Rect& area, rt::Color, float alpha, hole::Holes, Dark = Dark::AroundHoles);

    void addSkipButton(float yOffset);   // "continue"; sends "tap"
    void addCloseButton();               // "skip"; ends the whole tutorial
    void addTapAnywhere(float yOffset);  // the first touch sends "tap"
    virtual void takeDown();             // also removes the buttons

    const hole::Holes& holes() const { return _holes; }
    bool insideHole(rt::Point) const;
    rt::DisplayObject* hitTest(rt::Point local) override;

protected:
    void build() override;

private:
    rt::Ref<rt::DisplayObject> patchOf(const hole::Hole&) const;
    bool standsAlone(const hole::Hole&) const;

    rt::Rect _area;
    rt::Color _color;
    float _darkness;
    hole::Holes _holes;
    Dark _dark;
    rt::Weak<rt::DisplayObject> _continueButton, _closeButton;
    rt::Handle _firstTouch;
};

// Shows objects above the dim layer instead of through holes.
class UIOverlayHighlight : public UIOverlay {
public:
    UIOverlayHighlight(const rt::Rect& area, rt::Color color, float alpha, hole::Holes highlights)
        : UIOverlay(area, color, alpha, std::move(highlights)) {}

    enum class Afterwards { PutBack, Discard };
    void addHighlights(std::span<const std::string> names, Afterwards = Afterwards::PutBack);
    void hightLightObject(rt::DisplayObject*, Afterwards = Afterwards::PutBack);

    void prepareToWiggle(std::vector<rt::Ref<rt::DisplayObject>> toWiggle);
    void wiggle(double duration, float rotation = 1, int repeatLoop = 0);
    void takeDown() override;

private:
    // The object keeps its own position and size; its holder takes over the matrix of the old parent.
    struct Lift {
        rt::Ref<rt::DisplayObject> object;
        rt::Ref<rt::Container> holder;
        rt::Weak<rt::DisplayObject> placeholder;  // in the old parent; null if the object should not return
        bool wasTouchable;
    };

    std::vector<Lift> _lifts;
    std::vector<rt::Ref<rt::DisplayObject>> _toWiggle;
};

}  // namespace game
