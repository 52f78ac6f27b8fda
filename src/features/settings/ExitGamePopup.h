#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Opens with the back key at home, and asks whether to leave the game.
class ExitGamePopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "ExitGamePopup";
    ExitGamePopup() : UIBuilderPopup(NAME, "exit_game_popup", BackKey::Closes) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    ContainerButton *_exitGameBtn = nullptr, *_continueGameBtn = nullptr;
};

}  // namespace game
