#include "features/level/keepplaying/KeepPlayingPopup.h"

#include "board/session/GameController.h"
#include "features/level/keepplaying/OutOfMovesHelper.h"
#include "features/level/popups/events/EventParts.h"
#include "features/level/popups/shared/StarsElement.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/store/PiggyBankManager.h"
#include "features/story/Narrative.h"
#include "services/config/FeaturesConfigVO.h"

namespace game {

KeepPlayingPopup::KeepPlayingPopup(rt::Name popupName, std::string_view layoutName, LevelDef level,
                                   bool usesDualButton)
    : RevampBasePopup(popupName, layoutName, std::move(level), TopBar::Shown, BackKey::ClosesOnceRead),
      _useX(BootstrapConfig::getFeaturesConfig()->useXOnLosePopups), _usesDualButton(usesDualButton) {}

void KeepPlayingPopup::build() {
    RevampBasePopup::build();
    using Buttons = KeepPlayingController::Buttons;
    _extraMovesController = ExtraMovesFactory::getController(
        BootstrapConfig::getFeaturesConfig()->keepPlayingExtraMovesMode, _levelDef);
    _keepPlaying = rt::make<KeepPlayingController>(
        _levelDef.numericId, _usesDualButton ? Buttons::Dual : Buttons::Single, _extraMovesController);
}

void KeepPlayingPopup::bind(rt::Binder& b) {
    RevampBasePopup::bind(b);
    b.need("popup", _popup);
    b.need("playButton", _playButton);
    b.need("prizeCoin", _prizeCoin);
    b.need("prizeAd", _prizeAd);
    b.need("giveUpButton", _giveUpButton);
    b.maybe("buttonExit", _buttonExit);
    b.maybe("variantContainer", _variantContainer);
    b.maybe("variantPlayButton", _variantPlayButton);
    b.maybe("variantAdButton", _variantAdButton);
    b.maybe("variantAdMoves", _variantAdMoves);
    b.maybe("variantCostText", _priceTexts[2]);
}

void KeepPlayingPopup::init() {
    RevampBasePopup::init();
    tap(_giveUpButton, [this] { onGiveUp(); });
    tap(_buttonExit, [this] { onGiveUp(); });
    _giveUpButton->setVisible(!_useX || !_buttonExit);
    if (_buttonExit) _buttonExit->setVisible(_useX);

    tap(_playButton, [this] { onPlayButton(); });
    tap(_variantPlayButton, [this] { onKeepPlayingOnlyCoins(); });
    tap(_variantAdButton, [this] { onKeepPlayingOnlyAd(); });
    for (ContainerButton* button : {_playButton, _variantPlayButton, _variantAdButton})
        if (button) button->useTracking = false;
    if (_variantAdMoves) _variantAdMoves->setText("+" + std::to_string(OutOfMovesHelper::movesForAVideo()));
    initKeepPlayingButtons();
    playLayoutTweens("onOpen");
}

// ---- what is at stake ----

int KeepPlayingPopup::attempt() const {
    return Singleton::firstTryWinManager().getLevelAttemptFinalValue(_levelDef.numericId);
}

std::string KeepPlayingPopup::textByAttempt(std::string_view keyPrefix) const {
    const int shown = EventParts::starsAreAtStake() ? std::max(attempt(), 1) : 3;
    return localized(std::string(keyPrefix) + std::to_string(shown));
}

void KeepPlayingPopup::addStars(rt::Container& marker, bool stressed) {
    if (!Singleton::firstTryWinManager().paysStars(_levelDef)) return;
    marker.add<StarsElement>(StarsElement::Options{attempt(), _isHard, stressed, stressed});
}

void KeepPlayingPopup::addRewards(rt::Container& marker, GamePopupType parentPopup) {
    const RewardsRevampElement::KeepPlaying offer{
        .numFails = std::max(Singleton::gameController().matchManager().numFails(), 1),
        .oomAds = _keepPlaying->adsAvail() && !hasTwoButtons(),
        .showMoves = [this](std::string_view key, bool video) {
            return _extraMovesController->getDisplayObject(key, video);
        }};
    const bool pays = Singleton::firstTryWinManager().enabled() && LevelRewards::paysThisRound(_levelDef);
    const LevelRewards rewards{.parentPopup = parentPopup,
                               .attempt = pays ? attempt() : LevelRewards::NO_ATTEMPT,
                               .piggyBankEnabled = Singleton::piggyBankManager().enabled(),
                               .narrativeEnabled = Singleton::narrativeManager().enabled()};
    if (_rewards) _rewards->dispose();
    _rewards = &marker.add<RewardsRevampElement>(
        _levelDef, RewardsRevampElement::Options{.rewards = rewards,
                                                 .hard = _isHard,
                                                 .pulse = parentPopup == GamePopupType::RUS,
                                                 .keepPlaying = offer});
}

// ---- playing on ----

bool KeepPlayingPopup::hasTwoButtons() const {
    return _keepPlaying->adsAvail() && _usesDualButton && _variantContainer && hasRoomForTwoButtons();
}

void KeepPlayingPopup::initKeepPlayingButtons() {
    const bool video = _keepPlaying->adsAvail(), dual = hasTwoButtons();
    _playButton->setVisible(!dual && (video || _keepPlaying->keepPlayingStoreItem()));
    _playButton->setTouchable(!dual);
    if (_variantContainer) {
        _variantContainer->setVisible(dual);
        _variantContainer->setTouchable(dual);
    }
    _prizeCoin->setVisible(!video);
    _prizeAd->setVisible(video);
    for (rt::TextField* price : _priceTexts) {
        if (!price) continue;
        price->setText(std::to_string(_keepPlaying->sumPay()));
        price->setVisible(!video || dual);
    }
}

void KeepPlayingPopup::purchase(std::string_view clickCode, Purchase begin) {
    _playButton->setTouchable(false);
    if (_variantContainer) _variantContainer->setTouchable(false);
    onButtonClick(clickCode);
    ((*_keepPlaying).*begin)(guarded([this](KeepPlayingController::Outcome outcome) { onAnswer(outcome); }));
}

void KeepPlayingPopup::onAnswer(KeepPlayingController::Outcome outcome) {
    using enum KeepPlayingController::Outcome;
    if (outcome == Paid || outcome == VideoPaid) return closePopUp();
    if (outcome == VideoFailed && _keepPlaying->adsAvail()) {
        _keepPlaying->forceCoinPurchaseUI(true);
        _rewards->resetKeepPlayingLayout();
    }
    initKeepPlayingButtons();
}

void KeepPlayingPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    _keepPlaying->removeListeners();
    RevampBasePopup::closePopUp(std::move(closed), std::move(motion));
}

}  // namespace game
