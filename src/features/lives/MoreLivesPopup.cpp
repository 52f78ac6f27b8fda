#include "features/lives/MoreLivesPopup.h"

#include "features/lives/HeartsFromFriends.h"
#include "features/store/PurchaseFlowManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/HeartRebalanceConfigVO.h"
#include "services/player/LifeManager.h"
#include "services/sound/SoundIds.h"
#include "services/texts/TimeFormat.h"

namespace game {

MoreLivesPopup::MoreLivesPopup(bool fullLives)
    : LivesShopPopup(NAME,
                     HeartRebalanceConfigVO::get()->enabled ? "new_more_lives_layout" : "morelives_layout"),
      _fullLives(fullLives) {}

void MoreLivesPopup::init() {
    LivesShopPopup::init();
    _containerButton = _sprite;
    if (_sprite->find("container2Button")) offerBundles();

    const AbstractStoreObject item = refill();
    auto& buy = part(*_containerButton, "button_buy_heart");
    auto& send = part(*_containerButton, "button_send_heart");
    buy.setVisible(!_fullLives);
    _refillButton = &buy;
    send.setVisible(_fullLives);
    showMissing();
    if (auto* price = _containerButton->find<rt::TextField>("buyAmount"))
        price->setText(std::to_string(item.price()));

    tap(&buy, [this] { onBuy(); });
    tap(&send, [this] { onSend(); });
    tap(&part(*_containerButton, "button_ask_heart"), [this] { onAsk(); });
    tap(&part(*_containerButton, "button_close"), [this] { closePopUp(); });
    _listening.on(bus(), NotificationType::START_SCROLLING_SCREEN, [this] { closePopUp(); });
    _listening.on(Singleton::lifeManager(), LifeManager::CHANGE, [this](bool grewBack) {
        showMissing();
        if (grewBack && !_isBusy && Singleton::lifeManager().numLife() > 0) closePopUp();
    });
}

void MoreLivesPopup::showMissing() {
    part<rt::TextField>(*_containerButton, "buttonLivesText").setText(std::to_string(refill().amount));
}

void MoreLivesPopup::offerBundles() {
    const auto config = HeartRebalanceConfigVO::get();
    _containerButton =
        &part<rt::Container>(*_sprite, config->container2Button ? "container2Button" : "container4Button");
    part(*_sprite, config->container2Button ? "container4Button" : "container2Button").setVisible(false);

    const std::vector<AbstractStoreObject> bundles = config->infiniteLivesStoreObjects();
    const auto& buttons = part<rt::Container>(*_containerButton, "buttonsList").children();
    for (std::size_t i = 0; i < buttons.size(); ++i) {
        const auto button = buttons[i].as<rt::Container>();
        buttons[i]->setVisible(i < bundles.size());
        if (!button || i >= bundles.size()) continue;
        part<rt::TextField>(*button, "lifeAmount")
            .setText(TimeFormat::formatTimeAbvSimplified(bundles[i].amount / 1000.0));
        part<rt::TextField>(*button, "amountCost").setText(std::to_string(bundles[i].price()));
        tap(button.get(), [this, bundle = bundles[i]] { onBuyBundle(bundle); });
    }
}

void MoreLivesPopup::postInit() {
    LivesShopPopup::postInit();
    _topBar.show(*this, "lives");
}

void MoreLivesPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    for (const char* name : {"backgroundContainer", "foregroundContainer"})
        if (rt::DisplayObject* layer = _containerButton->find(name)) layer->setScale(1);
    LivesShopPopup::onDisplayPopUpTweenComplete(std::move(shown));
}

void MoreLivesPopup::onBuy() {
    if (_isBusy || isClosing()) return;
    onButtonClick("buy");
    const AbstractStoreObject item = refill();
    if (item.amount == 0) return;
    _isBusy = true;
    Singleton::purchaseFlowManager().buy(item, _listening.guarded([this, hearts = item.amount](bool bought) {
        bought ? onPurchased(hearts) : closePopUp();
    }));
}

// Only the layout is hidden: the dimming stays behind the heart, and blocks taps on the screen below.
void MoreLivesPopup::onPurchased(int hearts) {
    flyHeart(hearts, part(*_containerButton, "buttonHeart"), nullptr);
    _sprite->setVisible(false);
}

void MoreLivesPopup::onBuyBundle(const AbstractStoreObject& bundle) {
    if (!bundle.buy()) return bus().send(NotificationType::STORE_POPUP_OPEN, {.minValue = bundle.price()});
    playSound(SoundIds::SOUND_MORE_LIVES_PURCHASED);
    closePopUp();
}

void MoreLivesPopup::onSend() {
    closeThen([] { HeartsFromFriends::start(HeartsFromFriends::Wish::Send); });
}

void MoreLivesPopup::onAsk() {
    closeThen([] { HeartsFromFriends::start(HeartsFromFriends::Wish::Ask); });
}

}  // namespace game
