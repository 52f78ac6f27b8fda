#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class ScrollContainer;
}

namespace game {

class StorePanel;

// The store as a popup, which can open on any screen. It lists only the packs that cover the missing amount.
// Send "storePopupOpen" to open it.
class RevampStorePopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "RevampStorePopup";
    explicit RevampStorePopup(std::string_view storeVariant, int minValue = 0);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;
    void fill();
    void fitToScreen();
    void onExitCallback() override;

    bool _isControl;
    int _minValue;
    rt::Ref<StorePanel> _panel;
    rt::ScrollContainer* _scrollContainer = nullptr;
    rt::DisplayObject *_background = nullptr, *_bubbles = nullptr, *_olderList = nullptr;
    ContainerButton* _closeButton = nullptr;
};

}  // namespace game
