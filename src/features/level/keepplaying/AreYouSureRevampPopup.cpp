#include "features/level/keepplaying/AreYouSureRevampPopup.h"

#include "features/level/popups/events/EventParts.h"
#include "features/level/sliders/LevelEndSlider.h"
#include "features/promotions/PopupFlowManager.h"
#include "services/bus/EventNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/RoundRecord.h"

namespace game {

AreYouSureRevampPopup::AreYouSureRevampPopup(LevelDef level)
    : KeepPlayingPopup(NAME, "are_you_sure_revamp_popup", std::move(level),
                       BootstrapConfig::getFeaturesConfig()->aysDualButton) {
    _isHard = false;
}

void AreYouSureRevampPopup::bind(rt::Binder& b) {
    KeepPlayingPopup::bind(b);
    b.need("youWillLoseText", _youWillLoseText);
    b.need("heartText", _heartText);
    b.need("heartAtStake", _heartAtStake);
    b.need("endlessHeart", _endlessHeart);
    b.need("keyAtStake", _keyAtStake);
    b.need("starsContainer", _starsContainer);
    b.need("rewardsContainer", _rewardsContainer);
    b.need("giveUpContainer", _giveUpContainer);
    b.need("popupBg", _popupBg);
    b.need("popupBgHard", _popupBgHard);
    b.need("playButtonCoinsText", _priceTexts[0]);
    b.need("playButtonCoinsTextDS", _priceTexts[1]);
}

void AreYouSureRevampPopup::init() {
    KeepPlayingPopup::init();
    const auto tellWhatIsAtStake = [this] {
        _youWillLoseText->setText(EventParts::isThisWinAtStake() ? localized("event_team_giveup")
                                                                 : textByAttempt("rus_description_"));
        showTheCost();
    };
    const auto listThePrizes = [this] { addRewards(*_rewardsContainer, GamePopupType::RUS); };
    tellWhatIsAtStake();
    addStars(*_starsContainer, true);
    listThePrizes();
    every(1, tellWhatIsAtStake);  // an event may end while the player thinks it over
    on(bus(), NotificationType::EVENT_EXPIRED, listThePrizes);
    _popupBgHard->setVisible(false);
    _giveUpContainer->setVisible(_giveUpButton->visible());
    _giveUpContainer->setY(_giveUpContainer->y() + _giveUpContainer->height() * 3 / 5);
}

void AreYouSureRevampPopup::showTheCost() {
    const RoundRecord round = RoundRecord::current();
    const bool isGate = round.keys > 0;
    _heartAtStake->setVisible(round.costAHeart);
    _keyAtStake->setVisible(isGate);
    _endlessHeart->setVisible(!round.costAHeart && !isGate);
    _heartText->setText(localized(round.costAHeart ? "rus_heart"
                                  : isGate         ? "rus_gate"
                                                   : "lives_unlimited_title"));
    const auto add = [this](std::string_view key) {
        _heartText->setText(std::string(_heartText->text()).append("\n").append(localized(key)));
    };
    for (const std::string_view loss : EventParts::lossesInEvents()) add(loss);
}

void AreYouSureRevampPopup::onGiveUp() {
    if (!beginLeaving()) return;
    Singleton::popupFlowManager().showEndGameSlider(LevelEndSlider::LOSE, _levelDef.numericId);
    closePopUp();
}

}  // namespace game
