#include "features/level/popups/before/PregameBoosterRevampElement.h"

#include "features/level/boosters/ChosenBoosters.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/rewards/Rewards.h"
#include "features/tutorial/TutorialManager.h"
#include "services/ServicesManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/player/User.h"

namespace game {

namespace {

constexpr float TICK_POP_SCALE = 1.25f;
constexpr double TICK_POP_SECONDS = 0.2;

ChosenBoosters& chosen() {
    return Singleton::service<ChosenBoosters>();
}

}  // namespace

void PregameBoosterRevampElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("pregameButton", _pregameButton);
    b.need("backgroundImage", _backgroundImage);
    b.need("pregameImage", _pregameImage);
    b.need("lockIcon", _lockIcon);
    b.need("checkImage", _checkImage);
    b.need("amountContainer", _amountContainer);
    b.need("amountText", _amountText);
    b.need("unlimitedContainer", _unlimitedContainer);
    b.need("unlimitedText", _unlimitedText);
}

void PregameBoosterRevampElement::build() {
    UIBuilderUIElement::build();
    setName(_boosterName);
    const bool locked = _boosterName == PRE_GAME_LOCKED;
    _lockIcon->setVisible(locked);
    _pregameImage->setVisible(!locked);
    _amountContainer->setVisible(!locked);
    _checkImage->setVisible(false);
    _unlimitedContainer->setVisible(false);
    if (locked) {
        _backgroundImage->setTexture(texture("btn_scale3_inactive"), rt::Image::Fit::KeepSize);
        _pregameButton->setTouchable(false);
    } else if (_boosterName == AD_PLACEMENT) {
        _pregameImage->setTexture(texture(AD_PLACEMENT), rt::Image::Fit::KeepSize);
    } else {
        becomeBoosterSlot();
    }
}

void PregameBoosterRevampElement::becomeBoosterSlot() {
    _pregameImage->setTexture(texture(rewardNamed(_boosterName, 1).asset), rt::Image::Fit::KeepSize);
    tap(_pregameButton, [this] { onToggle(); });
    on(bus(), NotificationType::BOOSTERS_CHANGE,
       [this](const BoostersChange& change) { onBoostersChange(change); });
    on(bus(), NotificationType::UPDATE_UNLIMITED_PRE_LEVEL_TIME, [this](const UnlimitedBoosterNews& time) {
        if (time.boosterName == _boosterName) _unlimitedText->setText(time.infinityText);
    });
    on(bus(), NotificationType::REMOVE_UNLIMITED_PRE_LEVEL_UI, [this](const UnlimitedBoosterNews& ended) {
        if (ended.boosterName != _boosterName) return;
        chosen().drop(_boosterName);
        setUI();
    });
    setUI();
    Singleton::unlimitedBoosterManager().announceTimes();
}

// Chooses a booster that was just bought or won. During a tutorial the player must tap it.
void PregameBoosterRevampElement::onBoostersChange(const BoostersChange& change) {
    if (change.boost == _boosterName && !Singleton::tutorialManager().active()) {
        chosen().choose(_boosterName);
    }
    setUI();
}

void PregameBoosterRevampElement::onToggle() {
    if (!isUnlimited() && stock() == 0) {
        return bus().send(NotificationType::BUY_PREGAME_BOOSTER, {_boosterName});
    }
    if (chosen().contains(_boosterName)) {
        chosen().drop(_boosterName);
    } else {
        chosen().choose(_boosterName);
        _checkImage->setScale(TICK_POP_SCALE);
        tween(*_checkImage, TICK_POP_SECONDS).scale(1).ease(rt::ease::BackOut);
    }
    setUI();
    if (Singleton::tutorialManager().started()) bus().send(NotificationType::TAP);
}

void PregameBoosterRevampElement::setUI() {
    const bool unlimited = isUnlimited();
    if (unlimited)
        chosen().choose(_boosterName);
    else if (stock() == 0)
        chosen().drop(_boosterName);
    const bool isChosen = chosen().contains(_boosterName);
    _unlimitedContainer->setVisible(unlimited);
    _checkImage->setVisible(isChosen && !unlimited);
    _amountContainer->setVisible(!isChosen);
    _amountText->setText(stock() > 0 ? amountText(stock()) : "+");
    if (auto* buyMark = _amountContainer->find("buyMark")) buyMark->setVisible(stock() == 0);
}

bool PregameBoosterRevampElement::isUnlimited() const {
    return Singleton::user().infiniteBoosterIsActive(_boosterName);
}

int PregameBoosterRevampElement::stock() const {
    return Singleton::user().getBooster("pregame_booster", _boosterName);
}

}  // namespace game
