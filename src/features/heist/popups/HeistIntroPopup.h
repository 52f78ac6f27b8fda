#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class HeistManager;

// The entrance: shows the player's bags and when the next run is free, and starts a run.
class HeistIntroPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "HeistIntroPopup";
    HeistIntroPopup();

private:
    void bind(rt::Binder&) override;
    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(1); }
    void showCost();
    void showBags();
    void showFreeRun();
    void play();

    HeistManager& _heist;
    rt::TextField *_heistTextIntro = nullptr, *_equipmentCostAmount = nullptr, *_timerText = nullptr;
    rt::Container *_freeHeistAvailable = nullptr, *_freeHeistNotAvailable = nullptr;
    rt::Container *_freeEntry = nullptr, *_paidEntry = nullptr;  // on the play button; one of them is visible
    ContainerButton *_addHeistIntro = nullptr, *_playTheHeistButton = nullptr, *_closeButton = nullptr;
};

}  // namespace game
