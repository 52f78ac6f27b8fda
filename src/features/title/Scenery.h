#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// One layer of a scene, from a layout that is drawn for the 640 x 1136 stage. It adapts to windows of any
// shape; its parts "leftEdge" and "rightEdge" move to the sides of the window.
class Scenery : public UIBuilderUIElement {
public:
    static constexpr rt::Size DESIGN{640, 1136};
    static constexpr float BACKDROP_WIDTH = 2048;

    enum class Fit {
        Cover,   // fills the window, like the backdrop
        Top,     // at the top, scaled to fit into the window
        Bottom,  // at the bottom, scaled to fit into the window
    };
    Scenery(std::string_view layoutName, Fit fit) : Scenery("Scenery", layoutName, fit) {}

    static float scaleOf(Fit);

protected:
    Scenery(rt::Name name, std::string_view layoutName, Fit fit)
        : UIBuilderUIElement(name, layoutName, Scaling::ToParent), _fit(fit) {}

    void bind(rt::Binder&) override;
    void build() override;

private:
    void place();

    Fit _fit;
    rt::Container* _leftEdge = nullptr;
    rt::Container* _rightEdge = nullptr;
};

}  // namespace game
