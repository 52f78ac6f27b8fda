#include "features/collections/boxes/LastComponentPopup.h"

#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/collections/boxes/MysteryBoxRewardPopup.h"
#include "features/rewards/RewardElement.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/popups/UraniumStorePopup.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"

namespace game {

static ComponentDef componentNamed(const std::string& id) {
    return Singleton::collectibleManager().components().get(id);
}

bool LastComponentPopup::offer(Offer offer) {
    const std::string name =
        offer.extraData["storeObjectId"].toString() + componentNamed(offer.last).component_type;
    const std::optional<AbstractStoreObject> item = Singleton::storeManager().getStoreItem(name, name);
    if (!item) return false;
    const std::string set = componentNamed(offer.last).collectible_id;
    const auto popup = rt::make<LastComponentPopup>(std::move(offer), *item);
    Singleton::mysteryBoxLoaderController().loadSetId(set, [popup] { popup->displayPopUp(); });
    return true;
}

void LastComponentPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("mainComponent", _mainComponent);
    b.need("secondaryComponent", _secondaryComponent);
    b.need("thirdComponent", _thirdComponent);
    b.need("purchaseText", _purchaseText);
    b.need("currencyIcon", _currencyIcon);
    b.need("buyButton", _buyButton);
    b.need("closeButton", _closeButton);
}

void LastComponentPopup::init() {
    UIBuilderPopup::init();
    show(*_mainComponent, _offer.last);
    show(*_secondaryComponent, _offer.second);
    show(*_thirdComponent, _offer.third);
    _purchaseText->setText(Singleton::textManager().getText("purchase_for_v0", _item.price()));
    if (_item.currency_type == StoreManager::URANIUM) RewardElement::showIcon(*_currencyIcon, "uranium_icon");
    tap(_buyButton, [this] { onBuy(); });
    tap(_closeButton, [this] { closePopUp(); });
}

void LastComponentPopup::show(rt::Container& slot, const std::string& componentId) {
    slot.setVisible(!componentId.empty());
    if (componentId.empty()) return;
    RewardElement::showIcon(part<rt::Image>(slot, "componentImage"), componentId);
    part<rt::TextField>(slot, "componentName").setText(localized(componentId + "-name"));
    if (rt::DisplayObject* badge = slot.find("collections_" + componentNamed(componentId).component_type))
        badge->setAlpha(1);
}

void LastComponentPopup::onBuy() {
    const bool forGems = _item.currency_type == StoreManager::URANIUM;
    if (_item.price() <= 0 || (!forGems && _item.currency_type != StoreManager::COINS)) return closePopUp();
    if (forGems && Singleton::user().getCurrencyBalance(StoreManager::URANIUM) < _item.price())
        return rt::make<UraniumStorePopup>(_item.price())->displayPopUp();

    auto leave = guarded([this] {
        _isBought = true;
        closePopUp();
    });
    Singleton::purchaseFlowManager().buy(_item, [id = _offer.last, leave](bool bought) mutable {
        if (!bought) return;
        Singleton::collectibleManager().claimComponent(id);
        leave();
    });
}

void LastComponentPopup::onExitCallback() {
    UIBuilderPopup::onExitCallback();
    if (_isBought) {
        const auto reveal = rt::make<MysteryBoxRewardPopup>(
            componentNamed(_offer.last), MysteryBoxRewardPopup::Options{.lastBox = _offer.lastBox});
        reveal->setExitCallback(std::move(_offer.onClose));
        return reveal->displayPopUp();
    }
    if (_offer.onClose) _offer.onClose();
    if (_offer.lastBox) Singleton::mysteryBoxLoaderController().unloadAllSets();
}

}  // namespace game
