#pragma once
#include "features/social/popups/ThemedPopup.h"

namespace game {

// For a player whose session with the network has expired: sign in again, or stay signed out.
class FacebookReconnectPopup : public ThemedPopup {
public:
    static constexpr rt::Name NAME = "FacebookReconnectPopup";
    FacebookReconnectPopup() : ThemedPopup(NAME, "facebook_reconnect_popup") {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onClose();
    void onReconnect();

    ContainerButton *_button_close = nullptr, *_connectButton = nullptr;
};

}  // namespace game
