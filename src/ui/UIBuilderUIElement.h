#pragma once
#include "ui/UIBuilderContainer.h"

namespace game {

// A piece of a screen or a popup that is built from a layout of its own, as soon as it is made. If the layout
// fails, that is reported and the element shows nothing; its needed fields are safe to use all the same.
class UIBuilderUIElement : public UIBuilderContainer {
public:
    enum class Scaling {
        ToStage,   // like a popup
        ToParent,  // not scaled: the layout around it is scaled already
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
