#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// If its layout has the frame of the level popups, that wears the theme's colour.
class ThemedPopup : public UIBuilderPopup {
protected:
    using UIBuilderPopup::UIBuilderPopup;
    void init() override;
};

}  // namespace game
