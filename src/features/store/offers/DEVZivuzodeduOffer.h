#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// The helicopter's rules: green if they allow it to come now, else red.
class DEVZivuzodeduOffer : public FormPopup {
public:
    DEVZivuzodeduOffer();

private:
    void build() override;
};

}  // namespace game
