#include "features/level/popups/after/RetryRevampPopup.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/popups/events/EventParts.h"
#include "features/rewards/FirstTryWinConfigVO.h"
#include "services/bus/StartGameDef.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"

namespace game {

namespace {
constexpr std::string_view PLACEMENT = "TryAgain";
}

void RetryRevampPopup::bind(rt::Binder& b) {
    RevampBasePopup::bind(b);
    b.need("replayButton", _replayButton);
    b.need("exitButton", _exitButton);
    b.need("heartContainer", _heartContainer);
    b.need("livesLeftText", _livesLeftText);
    b.maybe("heartsLeftLine", _heartsLeftLine);
    b.need("heartBrokenContainer", _heartBrokenContainer);
    b.need("unlimitedContainer", _unlimitedContainer);
    b.need("unlimitedTimeLeftText", _unlimitedTimeLeftText);
    b.maybe("popupBackground", _popupBackground);
    b.maybe("livesBackground", _livesBackground);
    b.maybe("levelText", _levelText);
}

void RetryRevampPopup::init() {
    RevampBasePopup::init();
    prepareInterstitial(PLACEMENT);
    tap(_replayButton, [this] { afterInterstitial(PLACEMENT, [this] { replay(); }); });
    tap(_exitButton, [this] { closePopUpFromBackButton(); });
    if (_popupBackground) showColorScheme(*_popupBackground);
    if (_livesBackground && _isHard)
        _livesBackground->setTexture(texture(HARD_REWARDS_BACKGROUND), rt::Image::Fit::KeepSize);
    if (_levelText) _levelText->setText(levelTitle(EventParts::numberPlayed(_levelDef.numericId)));
    showHeader(FirstTryWinConfigVO::get()->losegamePopupHeader, resultHeaderKey());
    showLives();
    every(1, [this] { showLives(); });
    watchTheEvent();
    ++Singleton::user().losePopupSeenInSession;
}

void RetryRevampPopup::showLives() {
    LifeManager& lives = Singleton::lifeManager();
    const bool unlimited = lives.infiniteActive();
    _unlimitedContainer->setVisible(unlimited);
    _heartContainer->setVisible(!unlimited && lives.numLife() > 0);
    _heartBrokenContainer->setVisible(!unlimited && lives.numLife() <= 0);
    _unlimitedTimeLeftText->setText(lives.timeLeftForInfinite());
    _livesLeftText->setText(std::to_string(lives.numLife()));
    if (_heartsLeftLine)
        _heartsLeftLine->setText(localized(lives.numLife() == 1 ? "retry_heart_left" : "retry_hearts_left"));
}

void RetryRevampPopup::replay() {
    if (!beginLeaving()) return;
    const EventDef* trail = Singleton::eventManager().flowEvent();
    if (trail && trail->kind().road == EventKind::Trail && !trail->minimap->saveProgress) {
        closePopUp();
        // This trail saves no progress, so a loss leads back to its first stop.
        return Singleton::eventManager().mapFlowOf(*trail).playLevel(-1, true);
    }
    const auto goHome = [] { bus().send(NotificationType::EXIT_GAME); };
    bus().send(NotificationType::REQUEST_START_GAME, {.replay = true, .cancelCallback = goHome});
    closePopUp();
}

void RetryRevampPopup::closePopUpFromBackButton() {
    afterInterstitial(PLACEMENT, [this] { onExit(); });
}

void RetryRevampPopup::onExit() {
    if (!beginLeaving()) return;
    leaveLevel();
    closePopUp();
}

void RetryRevampPopup::leaveLevel() {
    if (Singleton::eventManager().returnToFlowMap()) return;
    bus().send(NotificationType::EXIT_GAME);
    bus().send(NotificationType::BACK_TO_MAP);
}

}  // namespace game
