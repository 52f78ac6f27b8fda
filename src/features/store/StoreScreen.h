// STAND-IN
#pragma once
#include "features/hub/ComingPage.h"
#include "features/hub/bars/MainMapBottomButton.h"

namespace game {

// The shop's shelves are still being filled, and no sale is marked on its tab.
class StoreScreen : public ComingPage {
public:
    StoreScreen()
        : ComingPage(
              "StoreScreen", "store",
              {0xffb23a, 0xd9452e, "bibbo", {"coin", "icon_spoon", "icon_store", "icon_gift", "gem"}}) {}
};

class MainMapStoreButton : public MainMapBottomButton {
public:
    explicit MainMapStoreButton(std::string_view screenId)
        : MainMapBottomButton(screenId, "main_map_store_button") {}
};

}  // namespace game
