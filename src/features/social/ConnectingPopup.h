#pragma once
#include "ui/popups/GenericImagePopup.h"

namespace game {

// Stays while the social account connects. If that fails, unless by the player's choice, they are told that
// the network is unavailable.
class ConnectingPopup : public GenericImagePopup {
public:
    static constexpr rt::Name NAME = "ConnectingPopup";

    enum class ExitButton { Shown, Hidden };
    explicit ConnectingPopup(ExitButton = ExitButton::Shown);

private:
    void postInit() override;
    void leave();
    void onFailed();

    ExitButton _exitButton;
};

}  // namespace game
