#include "features/store/offers/HeartBackOfferPopup.h"

#include "features/store/PurchaseFlowManager.h"
#include "services/sound/SoundIds.h"

namespace game {

void HeartBackOfferPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("buttonLivesText", _buttonLivesText);
    b.need("buyAmount", _buyAmount);
    b.need("buyButton", _buyButton);
    b.need("closeButton", _closeButton);
}

void HeartBackOfferPopup::init() {
    UIBuilderPopup::init();
    _buttonLivesText->setText(std::to_string(_item.amount));
    _buyAmount->setText(std::to_string(_item.price()));
    tap(_buyButton, [this] { onBuy(); });
    tap(_closeButton, [this] { closePopUp(); });
}

void HeartBackOfferPopup::onBuy() {
    if (_item.amount == 0) return;
    Singleton::purchaseFlowManager().buy(_item, guarded([this](bool bought) {
                                             if (!bought) return;
                                             playSound(SoundIds::SOUND_MORE_LIVES_PURCHASED);
                                             closePopUp();
                                         }));
}

}  // namespace game
