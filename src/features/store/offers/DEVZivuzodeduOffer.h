#pragma once
#include "ui/developer/BasePopupDev.h"

namespace game {

// Why the helicopter would come now, or not: its rules, in green and red.
class DEVZivuzodeduOffer : public BasePopupDev {
public:
    DEVZivuzodeduOffer() : BasePopupDev({560, 640}) {}

private:
    void build() override;
};

}  // namespace game
