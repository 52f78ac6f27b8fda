#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Lists the conditions of the helicopter's offer: green if they are met now, else red.
class DEVZivuzodeduOffer : public FormPopup {
public:
    DEVZivuzodeduOffer();

private:
    void build() override;
};

}  // namespace game
