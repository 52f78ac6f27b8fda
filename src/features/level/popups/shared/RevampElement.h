#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// One part of a level popup, built from its own layout. Add it to a marker of the popup's layout: it is
// centred on the marker, and has the same scale as the rest of the popup.
class RevampElement : public UIBuilderUIElement {
protected:
    RevampElement(rt::Name popupName, std::string_view layoutName)
        : UIBuilderUIElement(popupName, layoutName, Scaling::ToParent) {}

    void build() override;

    rt::Tween& pulse(rt::DisplayObject&);  // the animation of all warnings
    static void shake(rt::DisplayObject&);
};

}  // namespace game
