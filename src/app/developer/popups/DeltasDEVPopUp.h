#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// The labels of what the server has laid over the game's configuration.
class DeltasDEVPopUp : public FormPopup {
public:
    DeltasDEVPopUp() : FormPopup("Deltas", {550, 750}, 0) {}

private:
    void build() override;
};

}  // namespace game
