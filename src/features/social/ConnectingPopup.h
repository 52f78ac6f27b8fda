#pragma once
#include "ui/popups/GenericImagePopup.h"

namespace game {

// Shown while the social account connects. If that fails, or the player cancels, a message says so.
class ConnectingPopup : public GenericImagePopup {
public:
    static constexpr rt::Name NAME = "ConnectingPopup";

    enum class ExitButton { Shown, Hidden };
    explicit ConnectingPopup(ExitButton = ExitButton::Shown);

private:
    void postInit() override;
    void leave();
    void giveWayTo(rt::Action showMessage);

    ExitButton _exitButton;
};

}  // namespace game
