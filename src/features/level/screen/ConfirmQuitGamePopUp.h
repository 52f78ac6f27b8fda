#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Asks before the player leaves a level or, without a `yes`, the game.
class ConfirmQuitGamePopUp : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "ConfirmQuitGamePopUp";
    explicit ConfirmQuitGamePopUp(rt::Action yes = nullptr)
        : UIBuilderPopup(NAME, "quit_popup", BackKey::Closes), _yes(std::move(yes)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    rt::Action _yes;
    ContainerButton *_closeButton = nullptr, *_resumeButton = nullptr, *_quitButton = nullptr;
    rt::DisplayObject* _heartSprite = nullptr;
};

}  // namespace game
