#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// A piece of a level popup with a layout of its own. Added to a marker of the popup's layout, its centre lies
// on that marker, and it is as large as the popup's own parts.
class RevampElement : public UIBuilderUIElement {
protected:
    RevampElement(rt::Name popupName, std::string_view layoutName)
        : UIBuilderUIElement(popupName, layoutName, Scaling::ToParent) {}

    void build() override;

    rt::Tween& pulse(rt::DisplayObject&);  // the rhythm of all that warns the player
    static void shake(rt::DisplayObject&);
};

}  // namespace game
