#pragma once
#include "features/store/AbstractStoreObject.h"
#include "features/store/CountersAbove.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Shows a booster and its price. It buys nothing: after it has closed, it reports whether the player agreed.
class PurchaseItemPopUp : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "PurchaseItemPopUp";

    PurchaseItemPopUp(AbstractStoreObject item, rt::Function<void(bool agreed)> decided)
        : UIBuilderPopup(NAME, "booster_popup", BackKey::Closes), _item(std::move(item)),
          _decided(std::move(decided)) {}

    static PurchaseItemPopUp* testInstance();  // the popup on screen
    void onBuy();

private:
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;
    void onExitCallback() override;
    // Dark enough to hide the screen's own top bar. `_topBar` is another one, in front of the popup.
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(0.9f); }
    void showIcon();

    AbstractStoreObject _item;
    rt::Function<void(bool)> _decided;
    bool _agreed = false;
    CountersAbove _topBar;
    rt::Container* _icons = nullptr;
    rt::TextField *_header = nullptr, *_buyText = nullptr, *_booster_amount_text = nullptr,
                  *_explanation = nullptr;
    ContainerButton *_Buy_button = nullptr, *_button_close = nullptr;
};

}  // namespace game
