#include "features/store/offers/AreYouSureZivuzodedu.h"

#include "features/rewards/RewardElement.h"
#include "features/store/BundlePurchase.h"
#include "features/store/StoreManager.h"
#include "runtime/controls/Group.h"

namespace game {

void AreYouSureZivuzodedu::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("rewards", _rewards);
    b.need("priceText", _priceText);
    b.need("continueButton", _continueButton);
    b.need("giveUpButton", _giveUpButton);
}

void AreYouSureZivuzodedu::init() {
    UIBuilderPopup::init();
    showGoods();
    _priceText->setText(StoreManager::getFormatCurrency(_offer));
    tap(_continueButton, [this] { answer(_accept); });
    tap(_giveUpButton, [this] { answer(_giveUp); });
}

void AreYouSureZivuzodedu::showGoods() {
    const Rewards goods = goodsOf(_offer);
    const float scale = goods.size() > 8 ? 0.45f : goods.size() > 4 ? 0.5f : 0.8f;
    for (const RewardDef& good : goods)
        _rewards->add<RewardElement>(good, RewardElement::TILE_LAYOUT).setScale(scale);
}

void AreYouSureZivuzodedu::answer(const rt::Action& choice) {
    closePopUp();
    choice();
}

}  // namespace game
