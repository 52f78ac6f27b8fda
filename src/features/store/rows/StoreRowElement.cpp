#include "features/store/rows/StoreRowElement.h"

#include "features/pages/MainMapConfigVO.h"
#include "features/promotions/CRMManager.h"
#include "features/rewards/RewardElement.h"
#include "features/store/BundlePurchase.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreUtils.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/controls/Group.h"
#include "services/bus/StoreNotifications.h"
#include "services/texts/TimeFormat.h"

namespace game {

static constexpr float TILE_GAP = 10, TILES_HEIGHT = 104;
static constexpr std::size_t MANY_TILES = 5;

void StoreRowElement::bind(rt::Binder& b) {
    StoreUIBuilderUIElement::bind(b);
    b.need("purchaseButton", _purchaseButton);
    b.maybe("price", _price);
    b.maybe("image", _image);
    b.maybe("title", _title);
    b.maybe("layoutGroup", _layoutGroup);
    b.maybe("currencyText", _currencyText);
    b.maybe("currencyContainer", _currencyContainer);
    b.maybe("discountPrice", _discountPrice);
    b.maybe("discountPercent", _discountPercent);
    b.maybe("discountContainer", _discountContainer);
    b.maybe("discountPriceContainer", _discountPriceContainer);
    b.maybe("timeLeftContainer", _timeLeftContainer);
    b.maybe("timeLeftText", _timeLeftText);
    b.maybe("limitedTimeBadge", _limitedTimeBadge);
    b.maybe("labelText", _labelText);
}

void StoreRowElement::build() {
    StoreUIBuilderUIElement::build();
    _sprite->setName(_item.shortName());
    _purchaseButton->useTracking = false;
    tap(_purchaseButton, [this] {
        onPurchaseButton();
        bus().send(NotificationType::NEW_STORE_ELEMENT_PRESSED);
    });
    if (_currencyText) setCoins();
    if (_layoutGroup) setLayout();
}

void StoreRowElement::onPurchaseButton() {
    if (reportPurchaseTap(_item)) _item.requestPayment();
}

void StoreRowElement::setCoins() {
    _currencyText->setText(std::to_string(_item.amount));
}

// If the tiles are too high for the row, the container that holds them is scaled down.
void StoreRowElement::setLayout() {
    _layoutGroup->setArrangement({.kind = rt::Arrangement::Flow,
                                  .gap = TILE_GAP,
                                  .hAlign = rt::HAlign::Center,
                                  .vAlign = rt::VAlign::Center});
    const float width = _item.objects.size() < MANY_TILES ? _layoutGroup->height() / 2 - TILE_GAP
                                                          : _layoutGroup->width() / 3 - 2 * TILE_GAP;
    for (const AbstractStoreObject::Content& good : _item.objects) {
        const RewardDef reward = rewardNamed(good.name, good.amount);
        if (reward.empty()) continue;
        auto& tile = _layoutGroup->add<RewardElement>(
            reward, RewardElement::Options{.layout = "store_item_element", .startAnimated = true});
        tile.scaleToWidth(width);
        _tiles.push_back(&tile);
    }
    const float height = _layoutGroup->contentSize(_layoutGroup->width()).height;
    if (height > TILES_HEIGHT) _layoutGroup->parent()->setScale(TILES_HEIGHT / height);
}

void StoreRowElement::startAnimations() {
    StoreUIBuilderUIElement::startAnimations();
    for (RewardElement* tile : _tiles) tile->onActivate();
}

void StoreRowElement::stopAnimations() {
    StoreUIBuilderUIElement::stopAnimations();
    for (RewardElement* tile : _tiles) tile->onDeactivate();
}

// ---- the row's look ----

std::string_view StoreRowElement::lookName() const {
    return _item.type == StoreManager::CRM ? StoreManager::CRM : _item.shortName();
}

void StoreRowElement::setColorConfig() {
    _look = rt::readRecord<StoreRowLook>(MainMapConfigVO::get()->bundleStoreMapper[lookName()]);
    setVisual();
}

void StoreRowElement::setExpandedColorConfig() {
    const Config<StoreVariantConfigVO> config = StoreVariantConfigVO::get();
    const auto row = std::ranges::find(config->storeVariantMapper, lookName(), &StoreVariantRow::name);
    if (row != config->storeVariantMapper.end()) _look = *row;
    setVisual();
}

// An item without a configured look still shows its price, because its button charges that price.
void StoreRowElement::setVisual() {
    if (_title && !_look.title.empty()) _title->setText(localized(_look.title));
    if (_image && !_look.image.empty()) RewardElement::showIcon(*_image, _look.image);
    if (_timeLeftContainer) showTimeLeft();
    if (_price) showPrice();
}

void StoreRowElement::showTimeLeft() {
    const double seconds = (_item.endTime - double(rt::now())) / 1000;
    _timeLeftContainer->setVisible(seconds > 0);
    _limitedTimeBadge->setVisible(seconds > 0 || !_look.label.empty());
    _refresh.cancel();
    if (seconds > 0) {
        _timeLeftText->setText(TimeFormat::formatTimeAbvSimplified(seconds));
        _refresh = after(1, [this] {
            showTimeLeft();
            const bool isOver = !_timeLeftContainer->visible() && _item.type == StoreManager::CRM;
            if (isOver)
                bus().send(NotificationType::STORE_TIMED_ITEM_STATE_CHANGE);  // the campaign has run out
        });
    } else if (!_look.label.empty()) {
        _labelText->setText(localized(_look.label));
    }
}

// The button shows the price that the player will pay. The struck-out price is computed from the discount.
void StoreRowElement::showPrice() {
    _price->setText(_item.getFormatCurrency());
    if (!_discountContainer) return;
    const bool isReduced = _item.discountAmount > 0 && _item.discountAmount < 100;
    _discountContainer->setVisible(isReduced);
    _discountPriceContainer->setVisible(isReduced);
    if (!isReduced) return;
    _discountPrice->setText(
        StoreUtils::GetStoreFakeValue(_item.sku, _item.cost(), 100.0 / (100 - _item.discountAmount)));
    _discountPercent->setText(std::to_string(-_item.discountAmount) + "%");
}

void BundleStoreRowElement::setVisual() {
    StoreRowElement::setVisual();
    const std::pair<std::string_view, std::optional<int>> tints[] = {
        {"glowBackground", _look.glowBackground},
        {"glowCoinBackground", _look.glowBackground},
        {"glowBorder", _look.glowBorder},
        {"glowCoinBorder", _look.glowBorder},
        {"glowForegroundTop", _look.glowForeground},
        {"glowForegroundBottom", _look.glowForeground}};
    for (const auto& [name, tint] : tints)
        if (rt::DisplayObject* glow = tint ? _sprite->find(name) : nullptr) glow->setTint(rt::Color(*tint));
}

void CRMStoreRowElement::setCoins() {
    const int coins = Singleton::crmManager().currentTimedSaleCoins();
    _currencyText->setText(std::to_string(coins));
    _currencyContainer->setVisible(coins > 0);
}

void CRMStoreRowElement::onPurchaseButton() {
    Singleton::crmManager().onSaleBadgeClick();
    Singleton::crmManager().popupClickHandler();
}

}  // namespace game
