#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// If its layout has the frame of the level popups, shows that frame in the theme's colour for popups.
class ThemedPopup : public UIBuilderPopup {
protected:
    using UIBuilderPopup::UIBuilderPopup;
    void init() override;
};

}  // namespace game
