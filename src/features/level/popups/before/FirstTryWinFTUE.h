#pragma once
#include "features/level/popups/shared/RevampBasePopup.h"

namespace game {

// Explains that a win at the first try pays most.
class FTUERevampPopup : public RevampBasePopup {
public:
    static constexpr rt::Name NAME = "FTUERevampPopup";
    FTUERevampPopup() : RevampBasePopup(NAME, "FTUE_revamp_popup", {}) {}

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    void bind(rt::Binder&) override;
    void init() override;

    ContainerButton* _buttonNext = nullptr;
};

// Queues FTUERevampPopup once per player, ahead of the pregame popup.
class FirstTryWinFTUE : public rt::Object {
public:
    static constexpr rt::Name NAME = "FirstTryWinFTUE";

private:
    void build() override;
};

}  // namespace game
