// STAND-IN
// The helicopter does not ask again: it takes the player at their word, and gives up.
#pragma once
#include "features/level/sliders/LevelEndSlider.h"
#include "features/promotions/PopupFlowManager.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class AreYouSureZivuzodedu : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "AreYouSureZivuzodedu";
    AreYouSureZivuzodedu(rt::Action /*accept*/, rt::Action giveUp)
        : UIBuilderPopup(NAME, "generic_popup"), _giveUp(std::move(giveUp)) {}
    void displayPopUp(rt::Action = nullptr) override { _giveUp(); }

private:
    rt::Action _giveUp;
};

}  // namespace game
