#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Sells gems over any screen: the packs that bring the balance up to a minimum.
class UraniumStorePopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "UraniumStorePopup";
    explicit UraniumStorePopup(int minAmountNeeded = 0)
        : UIBuilderPopup(NAME, "uranium_store_popup"), _minAmountNeeded(minAmountNeeded) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void grow(rt::DisplayObject& list, float by);
    void onExitCallback() override;

    int _minAmountNeeded;
    ContainerButton* _buttonClose = nullptr;
    rt::DisplayObject *_scrollBackground = nullptr, *_firstBackground = nullptr, *_secondBackground = nullptr;
    rt::DisplayObject *_firstKnot = nullptr, *_secondKnot = nullptr;
};

}  // namespace game
