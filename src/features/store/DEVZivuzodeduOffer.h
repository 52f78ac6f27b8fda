// STAND-IN
#pragma once
#include "ui/popups/GenericPopup.h"

namespace game {

// The helicopter has nothing that a developer could set.
class DEVZivuzodeduOffer : public GenericPopup {
public:
    DEVZivuzodeduOffer() : GenericPopup("Zivuzodedu Offer", "No offer is configured.") {}
};

}  // namespace game
