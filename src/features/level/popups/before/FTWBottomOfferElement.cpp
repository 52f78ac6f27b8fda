#include "features/level/popups/before/FTWBottomOfferElement.h"

#include "features/rewards/RewardElement.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreUtils.h"
#include "runtime/controls/Group.h"

namespace game {

namespace {
constexpr float GAP = 10;
constexpr rt::Color GLOW_NORMAL = 0x2cb4ec, GLOW_HARD = 0xff5337;
}  // namespace

void FTWBottomOfferElement::bind(rt::Binder& b) {
    b.need("background", _background);
    b.need("glow", _glow);
    b.need("rewardsLayout", _rewardsLayout);
    b.need("purchaseButton", _purchaseButton);
    b.need("priceText", _priceText);
    b.need("originalPriceText", _originalPriceText);
}

void FTWBottomOfferElement::build() {
    UIBuilderUIElement::build();
    _background->setTexture(texture(_isHard ? "rewardsHardNew" : "rewardsNew"), rt::Image::Fit::KeepSize);
    _glow->setTint(_isHard ? GLOW_HARD : GLOW_NORMAL);
    const StoreManager& catalogue = Singleton::storeManager();
    // An offer's "sku" may also be the name of a store item.
    const auto named = catalogue.getStoreItem(StoreManager::BUNDLE, _sku);
    const auto bundle = catalogue.getStoreObject(named ? named->sku : _sku);
    _purchaseButton->setVisible(bundle.has_value());
    _originalPriceText->parent()->setVisible(bundle && bundle->discountAmount > 0);
    if (!bundle) return;

    _purchase = rt::make<BundlePurchase>(*bundle, guarded([this] {
        dispose();
        _bought();
    }));
    showGoods();
    _priceText->setText(StoreManager::getFormatCurrency(*bundle));
    _originalPriceText->setText(
        StoreUtils::GetStoreFakeValue(bundle->sku, bundle->cost(), 1 + bundle->discountAmount / 100.0));
    _purchaseButton->useTracking = false;
    tap(_purchaseButton, [this] { _purchase->request(); });
}

void FTWBottomOfferElement::showGoods() {
    const Rewards goods = _purchase->goods();
    const float room = _rewardsLayout->width(), columns = float(std::min<std::size_t>(goods.size(), 4));
    const float width = goods.size() < 2 ? room / 2 : (room - GAP * (columns + 1)) / columns;
    _rewardsLayout->setArrangement({.kind = rt::Arrangement::Flow,
                                    .gap = GAP,
                                    .hAlign = rt::HAlign::Center,
                                    .vAlign = rt::VAlign::Center});
    for (const RewardDef& good : goods) {
        auto& icon = _rewardsLayout->add<RewardElement>(good, "zivuzodedu_reward_element");
        icon.scaleToWidth(std::min(width, icon.width()));
    }
}

}  // namespace game
