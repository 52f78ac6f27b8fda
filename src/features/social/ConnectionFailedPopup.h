#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Says that there is nothing to connect: the player is connected already, or the build has no social network.
class ConnectionFailedPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "ConnectionFailedPopup";
    ConnectionFailedPopup() : UIBuilderPopup(NAME, "connection_failed", BackKey::Closes) {}

private:
    void init() override {
        UIBuilderPopup::init();
        buttonEvent("containerButton", [this] { closePopUp(); });
    }
};

}  // namespace game
