#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Lists the labels of the server's changes to the game's configuration.
class DeltasDEVPopUp : public FormPopup {
public:
    DeltasDEVPopUp() : FormPopup("Deltas", {550, 750}, 0) {}

private:
    void build() override;
};

}  // namespace game
