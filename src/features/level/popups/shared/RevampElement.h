#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// A part of a level popup with a layout of its own. Add it to a marker of the popup's layout: it is centred
// on the marker, and has the same scale as the popup's own parts.
class RevampElement : public UIBuilderUIElement {
protected:
    RevampElement(rt::Name popupName, std::string_view layoutName)
        : UIBuilderUIElement(popupName, layoutName, Scaling::ToParent) {}

    void build() override;

    rt::Tween& pulse(rt::DisplayObject&);  // the animation of all warnings
    static void shake(rt::DisplayObject&);
};

}  // namespace game
