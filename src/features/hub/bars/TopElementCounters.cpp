#include "features/hub/bars/TopElementCounters.h"

#include "features/hub/MainMapConfigVO.h"
#include "features/lives/LivesPopups.h"
#include "features/navigation/UIManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/story/Narrative.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/ThemeManager.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr int FULL_LIVES = 5;  // whatever a subscription makes of the cap

bool offersVideo(std::string_view zone) {
    return FeaturesConfig::ADS_ENABLED() && Singleton::adVideoManager().canShowAd(zone);
}

std::string balanceOf(std::string_view currency) {
    return std::to_string(Singleton::user().getCurrencyBalance(currency, User::Shown::Capped));
}

void showLivesPopup() {
    if (FLPopUpManager::getAllPopUps().empty()) openLivesPopup();
}

}  // namespace

// ---- hearts ----

void TopElementHeart::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("heartHud", _heartHud);
    b.need("actualHeart", _actualHeart);
    b.need("infinity", _infinity);
    b.need("livesAd", _livesAd);
    b.need("addLives", _addLives);
    b.need("lifeText", _lifeText);
    b.need("timerText", _timerText);
}

void TopElementHeart::build() {
    UIBuilderUIElement::build();
    _livesAd->setVisible(false);
    tap(_heartHud, showLivesPopup);
    on(bus(), SUBSCRIPTION_STATE_CHANGED, [this] { showHeart(); });
    on(Singleton::lifeManager(), LifeManager::CHANGE, [this] {
        if (_heartHud->visible()) update();
    });
    showHeart();
    update();
}

bool TopElementHeart::canGetLifeFromAd() const {
    return Singleton::lifeManager().numLife() <= 0 && offersVideo("OOL");
}

void TopElementHeart::update() {
    LifeManager& lives = Singleton::lifeManager();
    const bool infinite = lives.infiniteActive();
    const bool wantsMore = !infinite && lives.numLife() < FULL_LIVES;
    _infinity->setVisible(infinite);
    _lifeText->setVisible(!infinite);
    _addLives->setVisible(wantsMore);
    _heartHud->setTouchable(wantsMore);
    if (infinite) return _timerText->setText(lives.timeLeftForInfinite());

    _lifeText->setText(std::to_string(lives.numLife()));
    _timerText->setText(wantsMore ? lives.timeToSpawnFormatted() : localized("full"));
    if (!wantsMore) _livesAd->setVisible(false);
}

void TopElementHeart::showHeart() {
    _actualHeart->setTexture(Singleton::themeManager().getThemedTexture("hearth"), rt::Image::Fit::KeepSize);
}

// ---- coins and gems ----

void TopElementCurrency::showBalanceOf(std::string_view currency, rt::TextField& field) {
    field.setText(balanceOf(currency));
    on(bus(), CURRENCY_UPDATED, [currency, part = &field] { part->setText(balanceOf(currency)); });
}

// The first request chooses the tab; the second, once the page is open, scrolls it.
void TopElementCurrency::openStorePage(const rt::Value& tab) {
    bus().send(STORE_SCREEN_TAB_CHANGE, tab);
    _awaitingStore.cancel();
    _awaitingStore = once(bus(), NEW_SCREEN_READY, [tab](const rt::Value& ready) {
        if (ready["screen"] == MainMapScreenTypes::STORE_SCREEN) bus().send(STORE_SCREEN_TAB_CHANGE, tab);
    });
    bus().send(CHANGE_CURRENT_SCREEN, std::string(MainMapScreenTypes::STORE_SCREEN));
}

void TopElementCoins::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("coinHud", _coinHud);
    b.need("addCoins", _addCoins);
    b.need("coinsText", _coinsText);
}

void TopElementCoins::build() {
    UIBuilderUIElement::build();
    showBalanceOf("coins", *_coinsText);
    tap(_coinHud, [this] { onTap(); });
}

void TopElementCoins::onTap() {
    const bool atHome = Singleton::uiManager().activeScreenID() == ScreenID::MAIN_MAP_SCREEN;
    if (atHome && FLPopUpManager::checkForPopupsInPurchaseFlow()) return openStorePage({});
    bus().send(STORE_POPUP_OPEN);
}

void TopElementUranium::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("uraniumHud", _uraniumHud);
    b.need("uraniumAd", _uraniumAd);
    b.need("uraniumText", _uraniumText);
}

void TopElementUranium::build() {
    UIBuilderUIElement::build();
    _uraniumAd->setVisible(false);
    showBalanceOf("uranium", *_uraniumText);
    tap(_uraniumHud, [this] { openStorePage(rt::Value::object({{"tabId", "uranium"}})); });
}

bool TopElementUranium::canGetUraniumFromAd() const {
    return offersVideo("UraniumStore");
}

// ---- pearls ----

void TopElementPearls::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("pearlsHud", _pearlsHud);
    b.need("plusImage", _plusImage);
    b.need("pearlsImage", _pearlsImage);
    b.need("tokenImage", _tokenImage);
    b.need("pearlsText", _pearlsText);
}

void TopElementPearls::build() {
    UIBuilderUIElement::build();
    _plusImage->setVisible(false);
    _pearlsHud->setTouchable(false);
    show(Shown::Pearls);
    on(bus(), CURRENCY_UPDATED, [this] { update(); });
    on(bus(), NARRATIVE_CHANGE_STATE,
       [this](const rt::Value& seasonal) { show(seasonal.toBool() ? Shown::Tokens : Shown::Pearls); });
    on(bus(), CLOSE_NARRATIVE_TV_POPUP, [this] { show(Shown::Pearls); });
}

void TopElementPearls::show(Shown shown) {
    _pearlsImage->setVisible(shown == Shown::Pearls);
    _tokenImage->setVisible(shown == Shown::Tokens);
    if (shown == Shown::Tokens)
        _tokenImage->setTexture(texture("token_" + Singleton::seasonalNarrativeManager().getSeasonalSkin()),
                                rt::Image::Fit::KeepSize);
    update();
}

void TopElementPearls::update() {
    if (!_tokenImage->visible()) return _pearlsText->setText(balanceOf("pearls"));
    _pearlsText->setText(std::to_string(Singleton::seasonalNarrativeManager().getSeasonalTokensAmount()));
}

}  // namespace game
