#include "features/store/popups/UraniumStorePopup.h"

#include "features/store/PurchaseFlowManager.h"
#include "features/store/RowFactories.h"
#include "features/store/StoreManager.h"
#include "features/store/rows/UraniumStoreRowElement.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

constexpr float LIST_MARGIN = 20;

const PopupClasses::Entry ENTRY{UraniumStorePopup::NAME, [](const PopupContext& context) {
                                    return rt::make<UraniumStorePopup>(context.amount);
                                }};

std::vector<AbstractStoreObject> offers() {
    std::vector<AbstractStoreObject> packs = Singleton::storeManager().getStoreItems(StoreManager::URANIUM);
    std::erase_if(packs, [](const AbstractStoreObject& pack) { return !pack.visible; });
    std::ranges::stable_sort(packs, {}, &AbstractStoreObject::amount);
    if (const auto video = UraniumOffers::videoEntry()) packs.insert(packs.begin(), *video);
    return packs;
}

}  // namespace

void UraniumStorePopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("buttonClose", _buttonClose);
    b.need("scrollBackground", _scrollBackground);
    b.maybe("firstBackground", _firstBackground);
    b.maybe("secondBackground", _secondBackground);
    b.maybe("firstKnot", _firstKnot);
    b.maybe("secondKnot", _secondKnot);
}

void UraniumStorePopup::init() {
    UIBuilderPopup::init();
    auto& list = _scrollBackground->parent()->add<ScrollingContainer>(
        Singleton::service<UraniumStoreRowFactory>().lend(),
        rt::Arrangement{.kind = rt::Arrangement::Flow, .hAlign = rt::HAlign::Center});
    list.setOptions({.horizontal = false, .scrollBar = false});
    const rt::Rect place = _scrollBackground->bounds();
    list.setPosition(place.x, place.y);
    list.setSize(place.width, place.height);

    const int balance = Singleton::user().getCurrencyBalance(StoreManager::URANIUM);
    float rowHeight = 0;
    for (int position = 0; const AbstractStoreObject& offer : offers()) {
        const std::string name = "uranium_item_instance_" + std::to_string(position++);
        if (offer.amount + balance < _minAmountNeeded) continue;
        auto& row = static_cast<UraniumStoreRow&>(*list.addScrollItem(name));
        row.init(offer);
        rowHeight = row.height();
    }
    // With more than `most` rows, the last visible one is cut in half to show that the list goes on.
    const int rows = list.content().numChildren(),
              most = BootstrapConfig::getFeaturesConfig()->maxUraniumStoreItems;
    grow(list, rowHeight * (rows > most ? float(most) - 0.5f : float(rows)));

    tap(_buttonClose, [this] { closePopUp(); });
    on(bus(), NotificationType::URANIUM_PURCHASED, [this] { closePopUp(); });
    on(bus(), NotificationType::CURRENCY_PURCHASE_COMPLETED, [this] { closePopUp(); });
}

void UraniumStorePopup::grow(rt::DisplayObject& list, float by) {
    if (!_firstBackground) return;
    for (rt::DisplayObject* frame : {_firstBackground, _secondBackground})
        frame->setHeight(frame->height() + by);
    for (rt::DisplayObject* knot : {_firstKnot, _secondKnot}) knot->setY(knot->y() + by);
    list.setHeight(_secondBackground->height() - LIST_MARGIN);
}

void UraniumStorePopup::onExitCallback() {
    UIBuilderPopup::onExitCallback();
    Singleton::purchaseFlowManager().leave(PurchaseFlowManager::Store::Gems);
}

}  // namespace game
