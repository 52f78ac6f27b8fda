#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// The player, the device, and the servers that the game is connected to.
class DEVGeneralInformation : public FormPopup {
public:
    DEVGeneralInformation() : FormPopup("General Info", {550, 750}, 0) {}

private:
    void build() override;
};

}  // namespace game
