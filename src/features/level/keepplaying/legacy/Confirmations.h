// STAND-IN
// The events and the helicopter do not ask again: they take the player at their word, and give up.
#pragma once
#include "features/level/sliders/LevelEndSlider.h"
#include "features/promotions/PopupFlowManager.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class AreYouSurePopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "AreYouSurePopup";
    AreYouSurePopup(int levelId, std::string_view /*eventId*/, std::string_view layoutName)
        : UIBuilderPopup(NAME, "generic_popup"), _levelId(levelId) {
        lastLayoutName = layoutName;
    }
    void displayPopUp(rt::Action = nullptr) override {
        Singleton::popupFlowManager().showEndGameSlider(LevelEndSlider::LOSE, _levelId);
    }

    static inline std::string lastLayoutName;  // for a test

private:
    int _levelId;
};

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
