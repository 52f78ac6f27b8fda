// STAND-IN
#pragma once
#include "features/store/AbstractStoreObject.h"
#include "ui/popups/GenericImagePopup.h"

namespace game {

// Shows the heart, and does not sell it.
class HeartBackOfferPopup : public GenericImagePopup {
public:
    explicit HeartBackOfferPopup(const AbstractStoreObject& item)
        : GenericImagePopup("HeartBackOfferPopup",
                            {item.asset, localized("no_hearts_title"), localized("no_hearts_body")},
                            nullptr) {}
};

}  // namespace game
