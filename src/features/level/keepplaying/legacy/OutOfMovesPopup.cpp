#include "features/level/keepplaying/legacy/OutOfMovesPopup.h"

#include "board/session/GameController.h"
#include "features/events/EventManager.h"
#include "features/level/keepplaying/OutOfMovesHelper.h"
#include "features/level/keepplaying/legacy/HUDElement.h"
#include "features/level/keepplaying/legacy/LostList.h"
#include "features/level/sliders/LevelEndSlider.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/store/offers/AreYouSureZivuzodedu.h"
#include "runtime/controls/ScrollContainer.h"
#include "services/ScreenID.h"
#include "services/analytics/Logging.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/CrashUploader.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "services/texts/TextManager.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"
#include "ui/effects/armatures/SkelrigElement.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

namespace {
constexpr float HUD_Y = 76, RASKO_SCALE = 0.71f, BOOSTER_STEP = 84;
constexpr double CYCLE_SECONDS = 5, COUNTDOWN_SECONDS = 0.5, BLINK_SECONDS = 0.5, LONGEST_LOAD = 1;
}  // namespace

OutOfMovesPopup::OutOfMovesPopup(rt::Name popupName, std::string_view layoutName, LevelDef level)
    : ClassicLevelPopup(popupName, layoutName, std::move(level)) {}

void OutOfMovesPopup::build() {
    ClassicLevelPopup::build();
    if (mayBringTheHelicopter())
        _offer = rt::make<ZivuzodeduController>(guarded([this] {
            closePopUp();
            _keepPlaying->onKeepPlayingCallback();
        }));
    _keepPlaying = rt::make<KeepPlayingController>(
        _levelDef.numericId, KeepPlayingController::Buttons::Single,
        ExtraMovesFactory::getController(KeepPlayingExtraMovesModes::DEFAULT, _levelDef), this);
    if (!hasHelicopter()) return;
    _layoutName = HELICOPTER_LAYOUT;
    _keepPlaying->forceCoinPurchaseUI(true);
}

void OutOfMovesPopup::bind(rt::Binder& b) {
    ClassicLevelPopup::bind(b);
    b.need("giveup_button", _giveup_button);
    b.need("continue_button", _continue_button);
    b.need("payAmount", _payAmount);
    b.maybe("ads_button", _ads_button);
    b.maybe("adButton", _adButton);
    b.maybe("ads_lives", _ads_lives);
    b.maybe("adButtonTF", _adButtonTF);
    b.maybe("moveAmount", _moveAmount);
    b.maybe("outofmoves_text", _outofmoves_text);
    b.maybe("boosters", _boosters);
    b.maybe("moves_booster", _moves_booster);
    b.maybe("lostSprite", _lostSprite);
    b.maybe("lostItems", _lostItems);
    b.maybe("lightsOn1", _lightsOn1);
    b.maybe("lightsOn2", _lightsOn2);
    b.maybe("raskospot", _raskospot);
    b.maybe("fusePos", _fusePos);
    b.maybe("playButtonImage", _playButtonImage);
    b.maybe("vessaPreGameIcon", _vessaPreGameIcon);
    for (int number = 0; rt::Image * &image : _boosterImages)
        b.maybe("booster" + std::to_string(number++), image);
    if (hasHelicopter()) bindHelicopter(b);
}

// ---- opening ----

void OutOfMovesPopup::displayPopUp(rt::Action shown) {
    testInstance = this;
    _tweenMotion = TweenInFromLeft;
    ClassicLevelPopup::displayPopUp(std::move(shown));
}

void OutOfMovesPopup::trackOpen(std::string_view) {
    if (_layoutName == HELICOPTER_LAYOUT) ClassicLevelPopup::trackOpen("ZivuzodeduOOMPopup");
}

void OutOfMovesPopup::postInit() {
    if (_zivuzodeduDB) {
        showBundle();
        startPopupEffects();
    }
    showPrice();
    Singleton::lifeManager().startTimer();
    checkEvents();
    startAnimation();
}

void OutOfMovesPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    ClassicLevelPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (isClosing()) return;
    addListeners();
    if (_zivuzodeduDB) zivuzodeduSetup();
}

void OutOfMovesPopup::addListeners() {
    tap(_giveup_button, [this] { onExit(); });
    tap(_continue_button, [this] { onKeepPlaying(); });
    tap(_purchaseButton, [this] { onZivuzodeduPurchase(); });
}

void OutOfMovesPopup::listenToVideoButtons() {
    if (_adButton) Singleton::adVideoManager().adHelper().determineRewardsForAd();
    for (ContainerButton* button : {_ads_button, _adButton}) tap(button, [this] { onVideo(); });
}

void OutOfMovesPopup::showPrice() {
    const bool video = _keepPlaying->adsAvail();
    const auto& item = _keepPlaying->keepPlayingStoreItem();
    if (_ads_button) _ads_button->setVisible(video);
    if (_ads_lives && OutOfMovesHelper::movesForAVideo() != 0)
        _ads_lives->setText("+" + std::to_string(OutOfMovesHelper::movesForAVideo()));
    _continue_button->setVisible(!video && item);
    _payAmount->setText(std::to_string(_keepPlaying->sumPay()));
    if (!item) return;
    if (_moveAmount) _moveAmount->setText("+" + item->rewards["moves"].toString());
    if (_boosters && _moves_booster) showBoosters(item->rewards["boosters"]);
}

void OutOfMovesPopup::showBoosters(const rt::Value& boosters) {
    const std::size_t count = std::min(boosters.size(), _boosterImages.size());
    _moves_booster->setX(-BOOSTER_STEP * float(count) / 2);
    for (std::size_t i = 0; i < _boosterImages.size(); ++i) {
        rt::Image* image = _boosterImages[i];
        if (image) image->setVisible(i < count);
        if (!image || i >= count) continue;
        image->setTexture(texture("add_powerup_" + boosters[i].toString() + "_square"),
                          rt::Image::Fit::KeepSize);
        image->setX(_moves_booster->x() + BOOSTER_STEP * float(i + 1));
    }
}

void OutOfMovesPopup::checkEvents() {
    if (!_lostSprite || !_lostItems) return;
    showHardMarks(HardLevelConfigVO::isFirstHardTry(_levelDef.numericId));
    const auto leagueStep =
        _playButtonImage ? Singleton::eventManager().weekendLeagueStep(_levelDef.numericId) : std::nullopt;
    if (_vessaPreGameIcon) _vessaPreGameIcon->setVisible(leagueStep.has_value());
    if (leagueStep) _playButtonImage->setTexture(texture("preGameButton_wleagues"), rt::Image::Fit::KeepSize);
    for (const auto& entry : listWhatIsLost(_levelDef, leagueStep))
        _lostItems->content().add<PreFailItem>(entry, _preFailLayoutName);
    _lostSprite->setAlpha(0);
    _lostItems->setOptions({.vertical = false, .scrollBar = false});
    if (_lostItems->content().numChildren() > 0) cycleItems();
}

void OutOfMovesPopup::startAnimation() {
    const bool again = Singleton::gameController().matchManager().numFails() > 1;
    if (_outofmoves_text)
        _outofmoves_text->setText(again ? localized("oom_body_3")
                                        : Singleton::textManager().getText("oom_body_2", 5));
    addTopHUD();
    playSound(Sounds::SOUND_VOICE_LOSE);
    if (_lightsOn1 && _lightsOn2) {
        _lightsOn2->setVisible(false);
        every(BLINK_SECONDS, [this] {
            _lightsOn2->setVisible(_lightsOn1->visible());
            _lightsOn1->setVisible(!_lightsOn1->visible());
        });
    }
    if (_raskospot) {
        SkelrigElement& rasko = addCharacter(*_raskospot, SkeletonAnimationName::OOM_RASKO);
        rasko.setScale(RASKO_SCALE);
        rasko.seekAndPlay("OOM_Rasko_Loop");
    }
    if (!_fusePos) return;
    _fusePos->addChild(addParticleField());
    Singleton::particleEffects().activatePresetEffects(
        *_particleField, {},
        {"OOMRasko_ember_01", "OOMRasko_spark_01", "OOMRasko_bright_01", "OOMRasko_smoke_01"});
}

// If a character fails to load, the popup opens without it.
SkelrigElement& OutOfMovesPopup::addCharacter(rt::Container& spot, rt::Name armature) {
    auto& character = spot.add<SkelrigElement>(armature, nullptr, SkelrigElement::Load::Yes);
    after(LONGEST_LOAD, [weak = rt::Weak<SkelrigElement>(character)] {
        if (weak && !weak.get()->display())
            Singleton::crashUploader().uploadErrorCustomText("Prefail Armature failed to load");
    });
    return character;
}

void OutOfMovesPopup::addTopHUD() {
    auto& bar = parent()->add<HUDElement>(BootstrapConfig::getFeaturesConfig()->notchMultiplier);
    _topHUD = bar;
    bar.alignPivot();
    bar.setPosition(LayoutUtils::stageWidth() / 2, HUD_Y);
    bar.inGame = true;
    bar.update();
    bar.leaveOnlyCoinsTouchable();
    tween(bar, TWEEN_DURATION_SECONDS).from(rt::Property::Y, HUD_Y - LayoutUtils::stageHeight());
}

void OutOfMovesPopup::cycleItems() {
    if (!_boosters || !_outofmoves_text) return _lostSprite->setAlpha(1);
    const bool toLost = _boosters->alpha() > 0.5f;
    const auto fade = [this](rt::DisplayObject& part, bool in) {
        tween(part, 2).alpha(in ? 1 : 0).delay(in ? 3 : 1);
    };
    fade(*_boosters, !toLost);
    fade(*_outofmoves_text, !toLost);
    fade(*_lostSprite, toLost);
    after(CYCLE_SECONDS, [this] { cycleItems(); });
}

// ---- playing on ----

void OutOfMovesPopup::onKeepPlaying() {
    _continue_button->setTouchable(false);
    onButtonClick("keepPlaying");
    const int coins = Singleton::user().getCurrencyBalance("coins"), price = _keepPlaying->sumPay();
    if (coins < price) return buyMoves();
    setTouchable(false);
    tween(COUNTDOWN_SECONDS).count(coins, coins - price, [this](double left) {
        _topHUD.with([left](HUDElement& bar) { bar.setCoinsAmount(int(left)); });
    });
    after(COUNTDOWN_SECONDS, [this] { buyMoves(); });
}

void OutOfMovesPopup::buyMoves() {
    if (isLeaving()) return;
    _keepPlaying->onKeepPlayingCoins(guarded([this](KeepPlayingController::Outcome outcome) {
        if (outcome == KeepPlayingController::Outcome::Paid) return closePopUp();
        setTouchable(true);
        _continue_button->setTouchable(true);
    }));
}

void OutOfMovesPopup::onVideo() {
    _keepPlaying->onKeepPlayingAd(guarded([this](KeepPlayingController::Outcome outcome) {
        if (outcome != KeepPlayingController::Outcome::VideoFailed) return;
        _keepPlaying->forceCoinPurchaseUI(true);
        showPrice();
    }));
}

// ---- leaving ----

void OutOfMovesPopup::onExit() {
    if (isLeaving()) return;
    if (_levelDef.numericId == 0) {
        Logging::logToKibana(
            {"OutOfMovesPopup:onExit: level never should be null. Current active screen is " +
             std::string(ScreenID::active())});
        return closePopUp();
    }
    if (hasHelicopter() && !std::exchange(_offerWasDeclined, true)) {
        return rt::make<AreYouSureZivuzodedu>(_offer->currencyStoreObject(),
                                              guarded([this] { onZivuzodeduPurchase(); }),
                                              guarded([this] { onExit(); }))
            ->displayPopUp();
    }
    beginLeaving();
    Singleton::popupFlowManager().showEndGameSlider(LevelEndSlider::LOSE, _levelDef.numericId);
    closePopUp();
}

void OutOfMovesPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    if (_offer) _offer->dispose();
    _keepPlaying->removeListeners();
    _topHUD.with([this](HUDElement& bar) {
        tween(bar, TWEEN_DURATION_SECONDS).by(rt::Property::Y, -LayoutUtils::stageHeight());
    });
    ClassicLevelPopup::closePopUp(
        [bar = _topHUD, closed = std::move(closed)] {
            bar.with([](HUDElement& leaving) { leaving.dispose(); });
            if (closed) closed();
        },
        std::move(motion));
}

}  // namespace game
