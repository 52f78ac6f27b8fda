#include "features/store/popups/PurchaseResultPopups.h"

#include "features/rewards/RewardElement.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/ThemeManager.h"
#include "services/sound/SoundIds.h"

namespace game {

void PurchaseCompletePopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("goods", _goods);
    b.need("buybutton", _buybutton);
}

void PurchaseCompletePopup::init() {
    UIBuilderPopup::init();
    if (!_picture.empty()) RewardElement::showIcon(*_goods, _picture);
    if (rt::Container* background = _backgrounds.quadSprite ? _backgrounds.orderFulfillmentMode : nullptr) {
        background->setVisible(true);
        for (const auto& child : background->children())
            child->setTint(ThemeManager::getColorOf(ThemeManager::BASE, "popups_icons"));
    }
    playLayoutTweens("onOpen");
    playSound(SoundIds::SOUND_COINS_PURCHASED);
    tap(_buybutton, [this] { closePopUp(); });
}

void PurchaseCompletePopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    const rt::Ref<BaseUIBuilderPopup> self(this);
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
    bus().send(NotificationType::PURCHASE_SUCCESS_POPUP_CLOSE);
}

void PurchaseFailPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("okButton", _okButton);
}

void PurchaseFailPopup::init() {
    UIBuilderPopup::init();
    tap(_okButton, [this] { closePopUp(); });
}

}  // namespace game
