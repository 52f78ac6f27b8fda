#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Shows the ids of the player and the device, the platform, and whether Facebook is connected.
class DEVGeneralInformation : public FormPopup {
public:
    DEVGeneralInformation() : FormPopup("General Info", {550, 750}, 0) {}

private:
    void build() override;
};

}  // namespace game
