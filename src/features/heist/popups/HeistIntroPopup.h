#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class HeistManager;

// The door of the cellar: the player's bags, the next free run, and the way in.
class HeistIntroPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "HeistIntroPopup";
    HeistIntroPopup();

private:
    void bind(rt::Binder&) override;
    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(1); }
    void showBags();
    void showFreeRun();
    void play();

    HeistManager& _heist;
    rt::TextField *_heistTextIntro = nullptr, *_equipmentCostAmount = nullptr, *_timerText = nullptr;
    rt::Container *_freeHeistAvailable = nullptr, *_freeHeistNotAvailable = nullptr;
    rt::Container *_freeEntry = nullptr, *_paidEntry = nullptr;  // the two faces of the button
    ContainerButton *_addHeistIntro = nullptr, *_playTheHeistButton = nullptr, *_closeButton = nullptr;
};

}  // namespace game
