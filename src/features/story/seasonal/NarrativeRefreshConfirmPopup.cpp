#include "features/story/seasonal/NarrativeRefreshConfirmPopup.h"

#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"

namespace game {

void NarrativeRefreshConfirmPopup::bind(rt::Binder& b) {
    StoryPopup::bind(b);
    b.need("mainTextfield", _mainTextfield);
    b.need("costText", _costText);
    b.need("currencyIcon", _currencyIcon);
    b.need("buttonYes", _buttonYes);
    b.need("buttonNo", _buttonNo);
}

void NarrativeRefreshConfirmPopup::init() {
    StoryPopup::init();
    _mainTextfield->setText(_question);
    _costText->setText(std::to_string(_price));
    _currencyIcon->setTexture(texture(rewardNamed(_currency, _price).asset), rt::Image::Fit::KeepSize);
    tap(_buttonYes, [this] { buy(); });
    tap(_buttonNo, [this] { closePopUp(); });
}

void NarrativeRefreshConfirmPopup::buy() {
    const std::string refresh(StoreManager::REFRESH_SEASONAL_QUEST);
    _buttonYes->setTouchable(false);
    Singleton::purchaseFlowManager().buy({.type = refresh,
                                          .name = refresh,
                                          .price_per_unit = double(_price),
                                          .currency_type = _currency,
                                          .amount = 1},
                                         [paid = _paid, popup = rt::Weak(this)](bool bought) {
                                             if (bought) {
                                                 playSound("hm_sfx_coins_purchased");
                                                 paid();
                                             }
                                             popup.with([bought](NarrativeRefreshConfirmPopup& open) {
                                                 bought ? open.closePopUp()
                                                        : open._buttonYes->setTouchable(true);
                                             });
                                         });
}

}  // namespace game
