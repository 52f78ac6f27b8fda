// STAND-IN
#pragma once
#include "ui/popups/GenericImagePopup.h"

namespace game {

// The stores that open over a screen have nothing on their shelves. Leaving one ends the purchase that waits.
class StorePopup : public GenericImagePopup {
public:
    static constexpr rt::Name NAME = "StorePopup";
    explicit StorePopup(int minValue) : StorePopup(NAME, "coins_2", "coins_short", minValue) {}

protected:
    StorePopup(rt::Name popupName, std::string picture, const std::string& texts, int minValue);

private:
    void onExitCallback() override;
};

class UraniumStorePopup : public StorePopup {
public:
    explicit UraniumStorePopup(int minValue)
        : StorePopup("UraniumStorePopup", "gems_1", "gems_short", minValue) {}
};

}  // namespace game
