#include "features/collections/boxes/BoxStoreConfirmation.h"

#include "data/StringUtil.h"
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/BoxRewardSequence.h"
#include "features/collections/boxes/PrizeCycle.h"
#include "features/lives/LivesPopups.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/RewardRows.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "runtime/touch/Touch.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

constexpr std::size_t MOST_TILES = 4;

bool canBeToppedUp(std::string_view currency) {
    return std::ranges::count(BoxStoreConfirmation::purchaseable, currency) > 0;
}

}  // namespace

// ---- the balance ----

void BoxStoreBuyElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("icon", _icon);
    b.need("amount", _amount);
    b.need("addButton", _addButton);
}

void BoxStoreBuyElement::build() {
    UIBuilderUIElement::build();
    if (!_boxData.currency_asset.empty()) RewardElement::showIcon(*_icon, _boxData.currency_asset);
    _addButton->setVisible(canBeToppedUp(_boxData.currency_type));
    tap(_addButton, [this] { _buy ? _buy() : onBuyMore(_boxData.currency_type); });
    on(bus(), NotificationType::CURRENCY_UPDATED, [this] { showBalance(); });
    showBalance();
}

void BoxStoreBuyElement::showBalance() {
    _amount->setText(
        std::to_string(Singleton::user().getCurrencyBalance(_boxData.currency_type, User::Shown::Capped)));
}

void BoxStoreBuyElement::onBuyMore(std::string_view currency, int minimumNeeded) {
    if (!canBeToppedUp(currency)) return;
    if (currency == StoreManager::COINS) return bus().send(NotificationType::STORE_POPUP_OPEN);
    if (currency == StoreManager::LIFE) return openLivesPopup();
    if (currency == StoreManager::URANIUM)
        NamedPopups::display("UraniumStorePopup", {.amount = minimumNeeded});
    else if (const auto boosters =
                 Singleton::storeManager().getStoreItem(StoreManager::PREGAME_BOOSTER, currency))
        bus().send(PurchaseFlowManager::PURCHASE_ITEM, *boosters);
}

// ---- the confirmation ----

void BoxStoreConfirmation::bind(rt::Binder& b) {
    BoxStoreSuper::bind(b);
    b.need("hudElementContainer", _hudElementContainer);
    b.need("purchasable_currency", _purchasable_currency);
    b.need("nonpurchasable_currency", _nonpurchasable_currency);
    b.need("componentsListRow", _componentsListRow);
    b.need("prizeTiles", _prizeTiles);
    b.need("componentBackground", _componentBackground);
    b.need("uniqueComponent", _uniqueComponent);
    b.need("uniqueComponentImage", _uniqueComponentImage);
}

void BoxStoreConfirmation::hide() {
    setVisible(false);
    _buttons.end();
    _countdown.end();
    _prizeCycle = nullptr;
}

void BoxStoreConfirmation::reInit() {
    if (!_boxData.box_ids.empty()) init(BoxStoreItemVO(_boxData));
}

void BoxStoreConfirmation::init(const BoxStoreItemVO& box) {
    hide();
    setVisible(true);
    BoxStoreSuper::init(box);
    _prizeTiles->removeChildren();
    _uniqueComponent->setVisible(false);

    const bool isSoldHere = box.currency_type.empty() || canBeToppedUp(box.currency_type);
    rt::Container& body = isSoldHere ? *_purchasable_currency : *_nonpurchasable_currency;
    _purchasable_currency->setVisible(isSoldHere);
    _nonpurchasable_currency->setVisible(!isSoldHere);
    _componentsListRow->setVisible(isSoldHere);
    _componentBackground->setVisible(isSoldHere);
    describe(body);
    showBalance();
    if (isSoldHere) {
        offerPurchase(body);
        return showPrizes(body);
    }
    rt::DisplayObject& toTheEvent = part(body, "go_button");
    toTheEvent.setVisible(std::ranges::count(eventable, box.currency_type) > 0);
    _buttons.tap(&toTheEvent, [] { bus().send(BOX_EVENT_CLICKED); });
}

void BoxStoreConfirmation::describe(rt::Container& body) {
    if (auto* timer = body.find<rt::Container>("timer")) {
        timer->setVisible(_boxData.timer > 0);
        if (timer->visible()) startTimer(part<rt::TextField>(*timer, TEXT), _boxData.timerEnd());
    }
    part<rt::TextField>(body, "item_name").setText(localized(_boxData.game_store_name));
    part<rt::TextField>(body, "box_description").setText(contentsOf(_boxData));
    part<rt::Image>(body, "component_box").setTexture(texture(_boxData.box_asset), rt::Image::Fit::KeepSize);
    showBanner(body);
    showBoxesLeft(body);
}

void BoxStoreConfirmation::offerPurchase(rt::Container& body) {
    auto& gift = part<rt::Container>(body, "purchase_button_free");
    auto& buy = part<rt::Container>(body, "purchase_button");
    auto& tooDear = part<rt::Container>(body, "purchase_button_grey");
    gift.setVisible(_boxData.isFreeNow() || Singleton::tutorialManager().started());
    buy.setVisible(!gift.visible() && BoxOpening::canAfford(_boxData));
    tooDear.setVisible(!gift.visible() && !buy.visible());
    showPrice(buy, "amount");
    showPrice(tooDear, "amount");
    _buttons.tap(&gift, [this] { onPurchase(BoxOpening::Offer::Gift); });
    _buttons.tap(&buy, [this] { onPurchase(BoxOpening::Offer::ForItsPrice); });
    _buttons.on(tooDear, rt::TOUCH, [this](const rt::Touch& touch) {
        if (checkTouch(touch)) onBuyMore();
    });
}

void BoxStoreConfirmation::showPrizes(rt::Container& body) {
    const LootTable table = BoxOpening::tableOf(_boxData.currentBoxId());
    if (!BoxOpening::holdsOnlyComponents(table)) {
        _prizeCycle = rt::make<PrizeCycle>(*_componentsListRow, _boxData.currentBoxId());
        return;
    }
    _componentsListRow->setVisible(false);
    const Rewards prizes = likeliestFirst(table);
    if (_boxData.isUnique() && !prizes.empty()) {
        _componentBackground->setVisible(false);
        _uniqueComponent->setVisible(true);
        _uniqueComponentImage->setTexture(texture(prizes.front().asset), rt::Image::Fit::KeepSize);
        return part<rt::TextField>(body, "box_description")
            .setText(
                rt::StringUtil::replace(localized(_boxData.game_store_desc), prizes.front().wholeAmount()));
    }
    using enum RewardStoreElement::Chances;
    for (std::size_t i = 0; i < std::min(prizes.size(), MOST_TILES); ++i)
        _prizeTiles->add<RewardStoreElement>(prizes[i], prizes.size() > 1 && i == 0 ? High : Usual)
            .setScale(0.9f);
}

void BoxStoreConfirmation::showBalance() {
    _hudElementContainer->removeChildren();
    if (_boxData.currency_type.empty()) return;
    auto& balance = _hudElementContainer->add<BoxStoreBuyElement>(_boxData, guarded([this] { onBuyMore(); }));
    balance.alignPivot();
    balance.setScale(1.1f);
}

void BoxStoreConfirmation::onBuyMore() const {
    BoxStoreBuyElement::onBuyMore(_boxData.currency_type,
                                  BoxOpening::canAfford(_boxData) ? 0 : _boxData.price);
}

void BoxStoreConfirmation::onPurchase(BoxOpening::Offer offer) {
    const BoxStoreItemVO box = _boxData;
    hide();
    bus().send(NotificationType::ON_URANIUM_BOX_BOUGHT);
    trackClick(box.currentBoxId() + "_buy");
    const std::optional<Rewards> prizes = Singleton::tutorialManager().started()
                                              ? BoxOpening::openInTheTutorial(box)
                                              : BoxOpening::open(box, offer);
    if (prizes) BoxRewardSequence::show(box, *prizes);
    bus().send(BOX_TIMER_EXPIRED);
    bus().send(NotificationType::CURRENCY_UPDATED);
}

}  // namespace game
