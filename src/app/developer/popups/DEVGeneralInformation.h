#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Who plays, on what, and whom the game is connected to.
class DEVGeneralInformation : public FormPopup {
public:
    DEVGeneralInformation() : FormPopup("General Info", {550, 750}, 0) {}

private:
    void build() override;
};

}  // namespace game
