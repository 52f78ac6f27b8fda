#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Why the helicopter would come now, or not: its rules, in green and red.
class DEVZivuzodeduOffer : public FormPopup {
public:
    DEVZivuzodeduOffer();

private:
    void build() override;
};

}  // namespace game
