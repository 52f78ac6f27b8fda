#pragma once
#include "runtime/clock/Script.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Shows the award of a booster during a tutorial, but grants nothing. It closes by itself and sends
// "tutorialAwardBoosterClosed".
class SolomirAwardPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "SolomirAwardPopup";
    SolomirAwardPopup(std::string_view boosterType, int amount)
        : UIBuilderPopup(NAME, "solomir_award_popup"), _boosterType(boosterType), _amount(amount) {}

private:
    void bind(rt::Binder&) override;
    void postInit() override;
    rt::Script play();

    std::string _boosterType;
    int _amount;
    rt::Container* _container = nullptr;
    rt::Image *_booster = nullptr, *_boosterSolomir = nullptr, *_boosterCloud = nullptr;
    rt::TextField *_text = nullptr, *_amountText = nullptr;
    rt::Script _show;
};

}  // namespace game
