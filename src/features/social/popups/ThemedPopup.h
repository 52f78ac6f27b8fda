#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Tints its frame in the theme's colour, if the layout has the frame of the level popups.
class ThemedPopup : public UIBuilderPopup {
protected:
    using UIBuilderPopup::UIBuilderPopup;
    void init() override;
};

}  // namespace game
