#include "features/level/keepplaying/legacy/HUDElement.h"

#include "board/session/GameController.h"
#include "features/events/EventManager.h"
#include "features/lives/LivesPopups.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/tutorial/TutorialManager.h"
#include "services/GameConfig.h"
#include "services/ScreenID.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/ThemeManager.h"
#include "services/device/PlatformUtil.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/PopupClasses.h"

#include <numeric>

namespace game {

namespace {

constexpr float HALLOWEEN_DROP = 5;

// The name of the first open popup that is a store or sells hearts; empty if there is none.
std::string_view openShop() {
    for (const auto& shown : FLPopUpManager::getAllPopUps()) {
        const auto popup = shown.as<BaseUIBuilderPopup>();
        const std::string_view name = popup ? std::string_view(popup->getPopupName()) : "";
        if (name.find("StorePop") != name.npos || name == "OutOfLivesPopUp" || name == "MoreLivesPopup")
            return name;
    }
    return {};
}

void openByName(std::string_view className) {
    if (const auto popup = makePopupNamed(className)) popup->displayPopUp();
}

void onCoins() {
    if (openShop().empty() || openShop() == "OutOfLivesPopUp") bus().send(NotificationType::STORE_POPUP_OPEN);
}

void onHearts() {
    if (openShop().empty()) openLivesPopup();
}

void onUranium() {
    const bool inLevel = ScreenID::active() == ScreenID::GAME_MAIN_SCREEN;
    if (openShop().find("StorePop") == std::string_view::npos && !inLevel) openByName("UraniumStorePopup");
}

}  // namespace

void HUDElement::bind(rt::Binder& b) {
    b.need("container", _container);
    b.need("hearthud", _hearthud);
    b.need("lifeText", _lifeText);
    b.need("timerText", _timerText);
    b.need("infinity", _infinity);
    b.need("actualHeart", _actualHeart);
    b.need("hearthBar", _hearthBar);
    b.need("addLives", _addLives);
    b.need("livesAd", _livesAd);
    b.need("coin_hud", _coin_hud);
    b.need("coinsText", _coinsText);
    b.need("coinBar", _coinBar);
    b.need("addCoins", _addCoins);
    b.need("uranium_hud", _uranium_hud);
    b.need("uraniumText", _uraniumText);
    b.need("uraniumBar", _uraniumBar);
    b.need("actualUranium", _actualUranium);
    b.need("addUranium", _addUranium);
    b.need("uraniumAd", _uraniumAd);
    b.need("heist_hud", _heist_hud);
    b.need("heistTextfield", _heistTextfield);
    b.need("heistAddButton", _heistAddButton);
}

void HUDElement::build() {
    UIBuilderUIElement::build();
    on(Singleton::lifeManager(), LifeManager::CHANGE, [this] {
        if (_hearthud->visible()) update();
    });
    on(bus(), NotificationType::CURRENCY_UPDATED, [this] { showBalances(); });
    on(bus(), NotificationType::SUBSCRIPTION_STATE_CHANGED, [this] { showTheme(); });
    onTouch(*_coin_hud, onCoins);
    onTouch(*_hearthud, onHearts);
    onTouch(*_uranium_hud, onUranium);
    tap(_heistAddButton, [] { openByName("HeistEquipmentStore"); });

    _heist_hud->setVisible(false);
    _heartsX = _hearthud->x();
    _coinsX = _coin_hud->x();
    _container->setY(_container->y() + PlatformUtil::notchHeight() * float(_notchMultiplier));
    showTheme();
    if (Singleton::themeManager().currentSeasonalName() == ThemeManager::HALLOWEEN)
        for (rt::Image* bar : {_hearthBar, _coinBar, _uraniumBar}) bar->setY(bar->y() + HALLOWEEN_DROP);
    showAdIcon(*_uraniumAd, "UraniumStore", true);
    showAdIcon(*_livesAd, "OOL", Singleton::lifeManager().numLife() <= 0);
    update();
}

void HUDElement::onTouch(rt::DisplayObject& counter, void (*action)()) {
    on(counter, rt::TOUCH, [action](const rt::Touch& touch) {
        if (isTriggeringTouch(touch) && !Singleton::tutorialManager().active()) action();
    });
}

void HUDElement::leaveOnlyCoinsTouchable() {
    _hearthud->setTouchable(false);
    _uranium_hud->setTouchable(false);
    _addUranium->setVisible(false);
    showLives();
}

void HUDElement::update() {
    showLives();
    showBalances();
    const User& user = Singleton::user();
    const bool gems = user.unlockedLevelId() >= Singleton::gameConfig().COLLECTIONS_UNLOCK &&
                      (!Singleton::gameController().matchManager().playing() || user.devMenus());
    _uranium_hud->setVisible(gems);
    _hearthud->setX(gems ? _heartsX : std::midpoint(_heartsX, _coinsX));
    _coin_hud->setX(gems ? _coinsX : std::midpoint(_coinsX, _uranium_hud->x()));
}

void HUDElement::showLives() {
    LifeManager& lives = Singleton::lifeManager();
    const bool unlimited = lives.infiniteActive();
    _infinity->setVisible(unlimited);
    _lifeText->setVisible(!unlimited);
    if (unlimited) {
        _addLives->setVisible(false);
        return _timerText->setText(lives.timeLeftForInfinite());
    }
    const EventDef* flow = Singleton::eventManager().flowEvent();
    const int shown = lives.numLife() + (inGame && !(flow && flow->isPaidWithKeys()));
    const std::string full = localized("full"), refill = lives.timeToSpawnFormatted();
    _lifeText->setText(std::to_string(shown));
    const bool wantsMore = refill == full || !inGame || _addLives->visible();
    _addLives->setVisible(wantsMore && _hearthud->touchable());
    _timerText->setText(inGame && shown == 5 ? full : refill);
}

void HUDElement::showBalances() {
    const auto balance = [](std::string_view currency) {
        return Singleton::user().getCurrencyBalance(currency, User::Shown::Capped);
    };
    setCoinsAmount(balance("coins"));
    setUraniumAmount(balance("uranium"));
    setHeistEquipmentAmount(balance("heist_bag"));
}

void HUDElement::showTheme() {
    const ThemeManager& theme = Singleton::themeManager();
    _actualHeart->setTexture(theme.getThemedTexture("hearth"), rt::Image::Fit::KeepSize);
    for (rt::Image* bar : {_hearthBar, _coinBar, _uraniumBar})
        bar->setTexture(theme.getThemedTexture("topHud"), rt::Image::Fit::KeepSize);
}

void HUDElement::showAdIcon(rt::DisplayObject& icon, std::string_view zone, bool wanted) {
    icon.setVisible(wanted && FeaturesConfig::ADS_ENABLED() && Singleton::adVideoManager().canShowAd(zone));
    if (!icon.visible()) return;
    rt::Timeline& pulse = timeline().wait(1);
    pulse.append(icon, 1.5).alpha(0);
    pulse.append(icon, 1.5).alpha(1);
    pulse.endless();
}

}  // namespace game
