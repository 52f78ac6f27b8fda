#include "features/store/offers/PregameOfferElement.h"

#include "features/rewards/RewardElement.h"
#include "features/store/BundlePurchase.h"
#include "features/store/Payments.h"
#include "features/store/StoreManager.h"
#include "services/texts/TextManager.h"

namespace game {

void PregameOfferElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    for (int goods = 1; rt::Container * &layout : _bundleLayouts)
        b.need(std::string("bundle").append(std::to_string(goods++)).append("Layout"), layout);
    b.need("purchaseText", _purchaseText);
    b.need("coinsAmount", _coinsAmount);
    b.need("coinsContainer", _coinsContainer);
    b.need("purchaseButton", _purchaseButton);
    b.maybe("bestValueText", _bestValueText);
}

void PregameOfferElement::init(const CurrencyStoreObject& bundle) {
    showGoods(bundle);
    if (_bestValueText) {
        _bestValueText->setText(Singleton::textManager().getText("offer_discount", bundle.discountAmount));
        _bestValueText->parent()->setVisible(bundle.discountAmount > 0);
    }
    _purchaseText->setText(StoreManager::getFormatCurrency(bundle));
    _coinsAmount->setText(std::to_string(bundle.amount));
    _coinsContainer->setVisible(bundle.amount > 0);
    _purchaseButton->useTracking = false;
    tap(_purchaseButton, [this, bundle] { buy(bundle); });
}

void PregameOfferElement::showGoods(const CurrencyStoreObject& bundle) {
    const std::size_t goods = bundle.objects.size();
    for (std::size_t index = 0; index < _bundleLayouts.size(); ++index)
        _bundleLayouts[index]->setVisible(index + 1 == goods);
    if (goods == 0 || goods > _bundleLayouts.size()) return;

    int slots = 0;
    for (const AbstractStoreObject::Content& good : bundle.objects) {
        std::string asset = good.assetOverride.value_or(good.asset.value_or(""));
        if (asset.empty() && !good.name.empty()) asset = rewardNamed(good.name, good.amount).asset;
        if (asset.empty() || good.amount <= 0) continue;
        auto& slot = part<rt::Container>(*_bundleLayouts[goods - 1], "item" + std::to_string(++slots));
        RewardElement::showIcon(part<rt::Image>(slot, "boosterImage"), asset);
        part<rt::TextField>(slot, "amount")
            .setText(amountText({.type = good.type, .name = good.name, .amount = good.amount}));
        slot.setVisible(true);
    }
}

void PregameOfferElement::buy(const CurrencyStoreObject& bundle) {
    if (!reportPurchaseTap(bundle)) return;
    Payments::instance().request({.item = bundle, .marksBundleBought = true});
    dispose();
    _gone();
}

}  // namespace game
