#pragma once
#include "ui/UIBuilderContainer.h"

namespace game {

// A piece of a screen or popup with a layout of its own, which is built as soon as the element is made. If
// the layout fails, that is reported and the element shows nothing, but the fields that it needs are still
// safe to use.
class UIBuilderUIElement : public UIBuilderContainer {
public:
    enum class Scaling {
        ToStage,   // like a popup
        ToParent,  // not scaled, because the layout around it already is
    };
    UIBuilderUIElement(rt::Name popupName, std::string_view layoutName, Scaling scaling = Scaling::ToStage)
        : UIBuilderContainer(popupName, layoutName), _scaling(scaling) {}

    void rescale();  // its owner must call this when the stage changes size
    void scaleToWidth(float width);

protected:
    void build() override;

private:
    Scaling _scaling;
};

}  // namespace game
