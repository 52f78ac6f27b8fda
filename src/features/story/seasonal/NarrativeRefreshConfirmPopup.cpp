#include "features/story/seasonal/NarrativeRefreshConfirmPopup.h"

#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreGoods.h"
#include "features/store/StoreManager.h"
#include "features/story/Narrative.h"

namespace game {
namespace {

// Asked again when the coins are taken, since the player may first have to buy some.
bool canBeSold(const AbstractStoreObject& item) {
    return item.enabled() && Singleton::seasonalNarrativeManager().isCurrentSeasonalSeasonActive();
}

const StoreGoods::Entry FOR_SALE{StoreManager::REFRESH_SEASONAL_QUEST, {nullptr, canBeSold}};

}  // namespace

NarrativeRefreshConfirmPopup::NarrativeRefreshConfirmPopup(std::function<void()> paid, int price,
                                                           std::string currency, std::string question,
                                                           std::optional<rt::Milliseconds> endOfPause)
    : StoryPopup(NAME, "narrative_mission_unlock"),
      _paid(std::move(paid)), _item{.type = std::string(StoreManager::REFRESH_SEASONAL_QUEST),
                                    .name = std::string(StoreManager::REFRESH_SEASONAL_QUEST),
                                    .price_per_unit = double(price),
                                    .currency_type = std::move(currency),
                                    .amount = 1,
                                    .visible = true,
                                    .endTime = double(endOfPause.value_or(-1))},
      _question(std::move(question)) {}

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
    _costText->setText(std::to_string(_item.price()));
    _currencyIcon->setTexture(texture(rewardNamed(_item.currency_type, _item.price()).asset),
                              rt::Image::Fit::KeepSize);
    tap(_buttonYes, [this] { buy(); });
    tap(_buttonNo, [this] { closePopUp(); });
    every(1, [this] {
        if (!canBeSold(_item)) closePopUp();
    });
}

void NarrativeRefreshConfirmPopup::buy() {
    _buttonYes->setTouchable(false);
    Singleton::purchaseFlowManager().buy(_item, [paid = _paid, popup = rt::Weak(this)](bool bought) {
        if (bought) {
            playSound("hm_sfx_coins_purchased");
            paid();
        }
        popup.with([bought](NarrativeRefreshConfirmPopup& open) {
            bought ? open.closePopUp() : open._buttonYes->setTouchable(true);
        });
    });
}

}  // namespace game
