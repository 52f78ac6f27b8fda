#include "features/pages/bars/TopElementCounters.h"

#include "features/lives/LivesPopups.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "services/ScreenID.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/ThemeManager.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

#include <cmath>

namespace game {
namespace {

using namespace NotificationType;

constexpr int FULL_LIVES = 5;  // the counter then says "full", even if a subscription allows more

bool offersVideo(std::string_view zone) {
    return FeaturesConfig::ADS_ENABLED() && Singleton::adVideoManager().canShowAd(zone);
}

// What the top bar last showed. A bar that is built after a level goes on from there.
struct SeenBalances : rt::Object {
    static constexpr rt::Name NAME = "SeenBalances";
    std::map<std::string, int> amounts;
};

// Opens the popup that sells hearts. If it is already open, points at its offer instead.
void offerHearts() {
    if (FLPopUpManager::getAllPopUps().empty()) return openLivesPopup();
    if (auto* shop = dynamic_cast<LivesShopPopup*>(FLPopUpManager::getCurrentPopUp()))
        shop->pointAtTheRefill();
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
    tap(_heartHud, offerHearts);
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
    _addLives->setVisible(wantsMore && _offers);
    _heartHud->setTouchable(wantsMore && _offers);
    if (infinite) return _timerText->setText(lives.timeLeftForInfinite());

    _lifeText->setText(std::to_string(lives.numLife()));
    _timerText->setText(wantsMore ? lives.timeToSpawnFormatted() : localized("full"));
    if (!wantsMore) _livesAd->setVisible(false);
}

void TopElementHeart::onlyCount() {
    _offers = false;
    update();
}

void TopElementHeart::showHeart() {
    _actualHeart->setTexture(Singleton::themeManager().getThemedTexture("hearth"), rt::Image::Fit::KeepSize);
}

// ---- coins and gems ----

int TopElementCurrency::balance() const {
    if (_currency == TOKENS) return seasonalTokens();
    return Singleton::user().getCurrencyBalance(_currency, User::Shown::Capped);
}

int& TopElementCurrency::seen() const {
    return Singleton::service<SeenBalances>()
        .amounts.try_emplace(std::string(_currency), balance())
        .first->second;
}

void TopElementCurrency::showBalanceOf(std::string_view currency, rt::TextField& number, rt::Image& icon) {
    _climbing.end();
    _currency = currency;
    _number = &number;
    _icon = &icon;
    _iconScale = icon.scaleX();
    _number->setText(std::to_string(_earningsFlyIn ? seen() : balance()));
    _watching.end();
    _watching.on(bus(), CURRENCY_UPDATED, [this] { onChange(); });
}

void TopElementCurrency::onChange() {
    if (!_earningsFlyIn) return _number->setText(std::to_string(balance()));
    if (balance() >= seen()) return;
    _climbing.end();
    seen() = balance();
    _number->setText(std::to_string(balance()));
}

void TopElementCurrency::letEarningsFlyIn() {
    constexpr double TIME_TO_LOOK = 0.4;
    _earningsFlyIn = true;
    seen() = std::min(seen(), balance());
    _number->setText(std::to_string(seen()));
    everyFrame([this](double seconds) {
        const bool hidden = !isWithin(rt::runtime().stage()) || FLPopUpManager::getCurrentPopUp() ||
                            Singleton::crmManager().hasPopup();
        _inSightFor = hidden ? 0 : _inSightFor + seconds;
        if (_inSightFor < TIME_TO_LOOK || balance() <= seen()) return;
        const int before = std::exchange(seen(), balance());
        flyIn(before, balance());
    });
}

void TopElementCurrency::showWhatWasSeen() {
    _number->setText(std::to_string(std::min(seen(), balance())));
}

void TopElementCurrency::flyIn(int from, int to) {
    constexpr double FLIGHT = 0.6, STAGGER = 0.07, CLIMB = 0.5;
    constexpr float SPREAD = 70;
    const rt::Rect goal = _icon->boundsIn(*this);
    const rt::Size window = rt::runtime().stage().size();
    const rt::Point below{goal.center().x, globalToLocal({0, window.height / 2}).y};
    const int gain = to - from, pieces = std::clamp(gain / 4, std::min(gain, 3), 8);
    for (int i = 0; i < pieces; ++i) {
        auto& piece = add<rt::Image>(_icon->texture());
        piece.alignPivot();
        piece.setTouchable(false);
        const float scale = goal.width / piece.width(), turn = 2 * rt::PI * float(i) / float(pieces);
        const rt::Point start = below + rt::Point{std::cos(turn), std::sin(turn)} * SPREAD;
        piece.setPosition(below);
        piece.setScale(0);
        tween(piece, FLIGHT / 2).position(start).scale(1.2f * scale).ease(rt::ease::BackOut);
        after(FLIGHT / 2 + STAGGER * i, [this, flying = rt::Weak<rt::Image>(piece), goal, scale] {
            tween(*flying.get(), FLIGHT)
                .position(goal.center())
                .scale(scale)
                .ease(rt::ease::QuadIn)
                .then([this, flying] { land(*flying.lock()); });
        });
    }
    _climbing.end();
    _climbing.after(1.5 * FLIGHT, [this, from, to] {
        playSound(_currency == "coins" ? "hm_sfx_coins_purchased" : "hm_sfx_claim_quest_reward_uranium");
        _climbing.tween(*_number, CLIMB).count(from, to, [this](double amount) {
            _number->setText(std::to_string(int(amount)));
        });
    });
}

// Leaves out what is flying in, as the bar sizes its counters by these bounds.
rt::Rect TopElementCurrency::boundsUnder(const rt::Matrix& fromOwnSpace) const {
    return sprite()->boundsUnder(fromOwnSpace * sprite()->matrix());
}

void TopElementCurrency::land(rt::DisplayObject& flying) {
    flying.dispose();
    _icon->setScale(1.25f * _iconScale);
    tween(*_icon, 0.15).scale(_iconScale);
}

// Sends the request twice: now, to choose the store's tab, and when the page is open, to scroll to the goods.
void TopElementCurrency::openStorePage(const StoreWish& tab) {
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
    b.need("coinImage", _coinImage);
    b.need("addCoins", _addCoins);
    b.need("coinsText", _coinsText);
}

void TopElementCoins::build() {
    UIBuilderUIElement::build();
    showBalanceOf("coins", *_coinsText, *_coinImage);
    tap(_coinHud, [this] { onTap(); });
}

void TopElementCoins::onTap() {
    const bool atHome = ScreenID::active() == ScreenID::MAIN_MAP_SCREEN;
    if (atHome && FLPopUpManager::checkForPopupsInPurchaseFlow()) return openStorePage({});
    bus().send(STORE_POPUP_OPEN);
}

void TopElementUranium::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("uraniumHud", _uraniumHud);
    b.need("uraniumImage", _uraniumImage);
    b.need("uraniumAd", _uraniumAd);
    b.need("plusImage", _plusImage);
    b.need("uraniumText", _uraniumText);
}

void TopElementUranium::build() {
    UIBuilderUIElement::build();
    _uraniumAd->setVisible(false);
    showBalanceOf("uranium", *_uraniumText, *_uraniumImage);
    const bool leadsToGems = areGemsOnSale();
    _plusImage->setVisible(leadsToGems);
    _uraniumHud->setTouchable(leadsToGems);
    tap(_uraniumHud, [this] {
        if (FLPopUpManager::checkForPopupsInPurchaseFlow()) return openStorePage({.tabId = "uranium"});
        NamedPopups::display("UraniumStorePopup");  // a popup is open, and would cover the store page
    });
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
    on(bus(), NARRATIVE_CHANGE_STATE,
       [this](bool seasonal) { show(seasonal ? Shown::Tokens : Shown::Pearls); });
    on(bus(), CLOSE_NARRATIVE_TV_POPUP, [this] { show(Shown::Pearls); });
}

void TopElementPearls::show(Shown shown) {
    _pearlsImage->setVisible(shown == Shown::Pearls);
    _tokenImage->setVisible(shown == Shown::Tokens);
    if (shown == Shown::Pearls) return showBalanceOf("pearls", *_pearlsText, *_pearlsImage);
    _tokenImage->setTexture(texture("token_" + seasonalSkin()), rt::Image::Fit::KeepSize);
    showBalanceOf(TOKENS, *_pearlsText, *_tokenImage);
}

}  // namespace game
