#include "features/album/book/HoloConvertPopup.h"

#include "features/album/packs/StickerRewardClaimPopup.h"
#include "features/pages/ToasterMessageElement.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"

namespace game {
namespace {

ToasterMessageElement& addWarning(rt::Container& place, std::string_view textKey) {
    auto& warning = place.add<ToasterMessageElement>(textKey);
    warning.sprite()->setScale(1);
    return warning;
}

}  // namespace

void HoloConvertPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("okButton", _okButton);
    b.need("closeButton", _closeButton);
    b.need("amountText", _amountText);
    b.need("costText", _costText);
    b.need("normalImage", _normalImage);
    b.need("holoImage", _holoImage);
    b.need("imageButtonGray", _imageButtonGray);
    b.need("toasterPlaceholder", _toasterPlaceholder);
    b.need("toasterPlaceholder2", _toasterPlaceholder2);
}

void HoloConvertPopup::init() {
    UIBuilderPopup::init();
    _conversion =
        StickersCollectionExtraConfigVO::conversionOf(_sticker.stickerRarity()).value_or(HoloConversion());
    _amountText->setText(std::to_string(_sticker.duplicatedAmount()) + "/" +
                         std::to_string(_conversion.duplicatesNeeded));
    _costText->setText(std::to_string(_conversion.uraniumConversionCost));
    _pictures = rt::make<SceneLease>(Scenes{_sticker.atlas()});  // the page may not have loaded them yet
    _pictures->whenLoaded(guarded([this] {
        _normalImage->setTexture(texture(_sticker.id()), rt::Image::Fit::KeepSize);
        _holoImage->setTexture(texture(StickerDef::holoIdOf(_sticker.id())), rt::Image::Fit::KeepSize);
    }));
    _copiesWarning = &addWarning(*_toasterPlaceholder, "collections_convert_toaster_copies");
    _uraniumWarning = &addWarning(*_toasterPlaceholder2, "collections_convert_toaster_uranium");

    on(bus(), NotificationType::NEW_SCREEN_READY, [this] { closePopUp(); });
    on(bus(), NotificationType::CURRENCY_UPDATED, [this] { _imageButtonGray->setVisible(shortage()); });
    tap(_closeButton, [this] { closePopUp(); });
    tap(_okButton, [this] { onOkButton(); });
}

void HoloConvertPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    showToaster();
    UIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
}

void HoloConvertPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    _topBar.remove();
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

ToasterMessageElement* HoloConvertPopup::shortage() const {
    if (_sticker.duplicatedAmount() < _conversion.duplicatesNeeded) return _copiesWarning;
    const int gems = Singleton::user().getCurrencyBalance(StoreManager::URANIUM, User::Shown::Capped);
    return gems < _conversion.uraniumConversionCost ? _uraniumWarning : nullptr;
}

void HoloConvertPopup::showToaster() {
    ToasterMessageElement* warning = shortage();
    _imageButtonGray->setVisible(warning);
    if (warning && !warning->animating()) warning->runAnimation();
}

void HoloConvertPopup::onOkButton() {
    if (shortage()) return showToaster();
    if (std::exchange(_awaitsAnswer, true)) return;

    const AbstractStoreObject holo{.type = std::string(StoreManager::STICKER),
                                   .name = StickerDef::holoIdOf(_sticker.id()),
                                   .price_per_unit = double(_conversion.uraniumConversionCost),
                                   .currency_type = std::string(StoreManager::URANIUM),
                                   .amount = 1};
    Singleton::purchaseFlowManager().buy(holo,
                                         guarded([this](bool bought) { handlePurchaseComplete(bought); }));
}

void HoloConvertPopup::handlePurchaseComplete(bool bought) {
    if (!bought) {
        _awaitsAnswer = false;
        return;
    }
    const std::string holoId = StickerDef::holoIdOf(_sticker.id());
    bus().send(NotificationType::STICKER_HOLO_CONVERTED, rt::Value::object({{"id", _sticker.id()}}));
    rt::make<StickerRewardClaimPopup>(holoId)->insertFirstInQueue();
    Singleton::trackingManager().trackHoloConvert(holoId, _sticker.duplicatedAmount());
    closePopUp();
}

}  // namespace game
