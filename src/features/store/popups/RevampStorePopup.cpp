#include "features/store/popups/RevampStorePopup.h"

#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/page/StorePanel.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "ui/popups/PopupClasses.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

using namespace NotificationType;

static constexpr float SHARE = 0.9f, TABLET_RATIO = 0.7f, WIDEST = 700;

static const PopupClasses::Entry ENTRY{RevampStorePopup::NAME, [](const PopupContext& context) {
                                           return rt::make<RevampStorePopup>(context.subject, context.amount);
                                       }};

RevampStorePopup::RevampStorePopup(std::string_view storeVariant, int minValue)
    : UIBuilderPopup(NAME,
                     storeVariant == StoreManager::STORE_VARIANT_CONTROL ? "coinstore_list" : "store_popup",
                     BackKey::Closes),
      _isControl(storeVariant == StoreManager::STORE_VARIANT_CONTROL), _minValue(minValue) {}

void RevampStorePopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("scrollContainer", _scrollContainer);
    b.need("background", _background);
    b.need("bubbles", _bubbles);
    b.need("closeButton", _closeButton);
    b.maybe("olderList", _olderList);  // used by StorePopUp, which has the same layout
}

void RevampStorePopup::init() {
    UIBuilderPopup::init();
    if (_olderList) _olderList->setVisible(false);
    _scrollContainer->setOptions({.horizontal = false, .scrollBar = false});
    rt::Arrangement rows = _scrollContainer->content().arrangement();
    rows.kind = rt::Arrangement::Vertical;
    rows.gap = StorePanel::GAP;
    rows.hAlign = rt::HAlign::Center;
    _scrollContainer->content().setArrangement(rows);

    tap(_closeButton, [this] { closePopUp(); });
    on(bus(), PURCHASE_SUCCESS_POPUP_CLOSE, [this] { closePopUp(); });
    on(bus(), STORE_POPUP_OPEN, [this](const StoreWish& wish) { _panel->scrollTo(wish.minValue); });
}

void RevampStorePopup::postInit() {
    UIBuilderPopup::postInit();
    _panel = _isControl ? rt::make<StorePanel>(*_scrollContainer)
                        : rt::make<StoreExpandedPanel>(*_scrollContainer);
    fill();
    on(rt::runtime().stage(), rt::RESIZE, [this] {
        after(0, [this] {  // on the next frame, when the popup has its new scale
            if (!isClosing()) fill();
        });
    });
}

void RevampStorePopup::fill() {
    fitToScreen();
    _panel->setElements(_minValue);
    _panel->enabled(true);
}

void RevampStorePopup::fitToScreen() {
    const bool isTablet = LayoutUtils::stageWidth() > TABLET_RATIO * LayoutUtils::stageHeight();
    const float width = LayoutUtils::stageWidth() / _sprite->scale() * SHARE * (isTablet ? SHARE : 1);
    const float wider = std::min(width, WIDEST) - _background->width();
    for (rt::DisplayObject* part :
         std::initializer_list<rt::DisplayObject*>{_background, _scrollContainer, _bubbles}) {
        const float middle = part->bounds().center().x;
        part->setWidth(part->width() + wider);
        part->setScaleY(part->scaleX());
        part->setX(part->x() + middle - part->bounds().center().x);
    }
    _closeButton->setX(_closeButton->x() + wider / 2);
}

void RevampStorePopup::onExitCallback() {
    UIBuilderPopup::onExitCallback();
    _panel = nullptr;
    Singleton::purchaseFlowManager().leave(PurchaseFlowManager::Store::Coins);
    bus().send(STORE_POPUP_CLOSED);
}

}  // namespace game
