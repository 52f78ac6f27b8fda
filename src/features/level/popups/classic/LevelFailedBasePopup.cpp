#include "features/level/popups/classic/LevelFailedBasePopup.h"

#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/maps/PointsEventLevelFlowManager.h"
#include "features/level/popups/events/EventParts.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/rewards/RewardPopup.h"
#include "features/store/PurchaseFlowManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/FrameClip.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetManager.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/ThemeManager.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "services/gs/net/ServerInformation.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/popups/PopupClasses.h"

namespace game {

namespace {

using namespace NotificationType;

constexpr std::string_view PLACEMENT = "TryAgain", VIDEO_ZONE = "LifeLostAd", COIN_OFFER = "LifeLostCoin";
constexpr float ROW_OF_HEARTS = 100, EXPLOSION_FPS = 10;

void leaveLevel() {
    bus().send(EXIT_GAME);
    bus().send(BACK_TO_MAP);
}

template <class Popup> rt::Ref<BaseUIBuilderPopup> makeFrom(const PopupContext& context) {
    return rt::make<Popup>(LevelPopup::levelOf(context), context.eventId);
}

const PopupClasses::Entry BASE_ENTRY{LevelFailedBasePopup::NAME, makeFrom<LevelFailedBasePopup>};
const PopupClasses::Entry GENERIC_ENTRY{GenericLevelFailedPopup::NAME, makeFrom<GenericLevelFailedPopup>};

}  // namespace

LevelFailedBasePopup::LevelFailedBasePopup(LevelDef level, std::string eventId, rt::Name popupName)
    : ClassicLevelPopup(popupName, "", std::move(level)), _eventId(std::move(eventId)) {
    if (event()) _layoutName = event()->getPopup(POPUP_NAME_FAILED).value_or(EventPopupDef{}).layout;
    if (_layoutName.empty())
        _layoutName = checkModifiedLayout(POPUP_NAME_FAILED, _levelDef.numericId).value_or("lose_popup");
}

const EventDef* LevelFailedBasePopup::event() const {
    return _eventId.empty() ? nullptr : Singleton::eventManager().getEvent(_eventId);
}

void LevelFailedBasePopup::bind(rt::Binder& b) {
    ClassicLevelPopup::bind(b);
    b.need("adContainer", _adContainer);
    b.maybe("containerButtonReplay", _containerButtonReplay);
    b.maybe("containerButtonReplay2", _containerButtonReplay2);
    b.maybe("button_close", _button_close);
    b.maybe("containerButtonOk", _containerButtonOk);
    b.maybe("title", _title);
    b.maybe("description", _description);
    b.maybe("timerText", _timerText);
    b.maybe("adContainerButton", _adContainerButton);
    b.maybe("adFreeText", _adFreeText);
    b.maybe("purchaseHearthContainerButton", _purchaseHearthContainerButton);
    b.maybe("purchaseHearthPrice", _purchaseHearthPrice);
    b.maybe("hearthCount", _hearthCount);
    b.maybe("eventPrize", _eventPrize);
    b.maybe("hearthBackground", _hearthBackground);
    b.maybe("scale9Background", _scale9Background);
    b.maybe("extraScale9Background", _extraScale9Background);
    b.maybe("scaleBackground", _scaleBackground);
    b.maybe("backgroundDetails", _backgroundDetails);
    b.maybe("cornerStain", _cornerStain);
    for (std::size_t i = 0; i < _hearts.size(); ++i) {
        b.need("heart" + std::to_string(i), _hearts[i]);
        b.need("heart_slot" + std::to_string(i), _heartSlots[i]);
    }
}

void LevelFailedBasePopup::init() {
    ClassicLevelPopup::init();
    addParticleField();
    testInstance = this;
    _adContainer->setVisible(false);
    const auto replay = [this] { afterInterstitial(PLACEMENT, [this] { onGreenBtnClick(); }); };
    if (_containerButtonReplay) _containerButtonReplay->setVisible(true);
    tap(_containerButtonReplay, replay);
    tap(_containerButtonReplay2, [this, replay] { _containerButtonReplay ? replay() : onExitClick(); });
    for (ContainerButton* exit : {_button_close, _containerButtonOk}) tap(exit, [this] { onExitClick(); });

    if (_title) _title->setText(titleOf(EventParts::numberPlayed(_levelDef.numericId)));
    setHearts(Hearts::AtOpening);
    initCenterImage();
    initTimerText();
    checkEvents();
    watchTheEvent();
    loadLifeLostData();
    setBackground();
    ++Singleton::user().losePopupSeenInSession;
    prepareInterstitial(PLACEMENT);
}

void LevelFailedBasePopup::checkEvents() {
    if (!event()) return;
    if (event()->kind().road == EventKind::Run) {
        Singleton::eventManager().pointsEventLevelFlowManager(*event()).setLevelPLayed(_levelDef.numericId);
        UserEventProgressVO::edit(_eventId, [](auto& progress) { progress.currentProgress = 0; });
    }
    const auto popup = event()->getPopup(POPUP_NAME_FAILED);
    if (_image && popup && !popup->image.empty() && !Singleton::sessionFlags().minimapCurrentFlow.empty())
        _image->setTexture(texture(popup->image), rt::Image::Fit::KeepSize);
}

// ---- hearts ----

void LevelFailedBasePopup::setHearts(Hearts moment) {
    LifeManager& lives = Singleton::lifeManager();
    const int held = lives.numLife(), cap = std::min(lives.maxNumLife(), GameConfig::MAX_LIFE_FOR_POPUP);
    const bool lost = lives.userLostALife();
    lives.setUserLostALife(false);
    if (_explosion) std::exchange(_explosion, nullptr)->dispose();

    const std::string season = Singleton::themeManager().currentSeasonalName();
    for (int i = 0; i < std::ssize(_hearts); ++i) {
        rt::Image& heart = *_hearts[std::size_t(i)];
        heart.setVisible(i < cap && i < held);
        _heartSlots[std::size_t(i)]->setVisible(i < cap && i >= held);
        if (season == ThemeManager::HALLOWEEN)
            heart.setTexture(texture("heart_icon_halloween"), rt::Image::Fit::KeepSize);
        if (season == ThemeManager::CHRISTMAS)
            heart.setTexture(texture("heart_icon_christmas"), rt::Image::Fit::KeepSize);
    }
    if (moment == Hearts::Reload) {
        if (_description) _description->setVisible(false);
        return;
    }
    if (lives.maxNumLife() <= Singleton::gameConfig().MAX_LIFE) shortenHeartPanel();
    if (lost && !lives.infiniteActive() && held >= 0 && held < cap)
        prepareExplosion(*_heartSlots[std::size_t(held)]);
}

// Removes the room for a second row of hearts. In an event's layout, the frame then gets shorter too, and the
// buttons move up.
void LevelFailedBasePopup::shortenHeartPanel() {
    const auto shorten = [](rt::DisplayObject* part) {
        if (!part) return;
        const float share = part->pivotY() / part->localBounds().height;
        part->setHeight(part->height() - ROW_OF_HEARTS);
        part->setPivotY(share * part->localBounds().height);
    };
    shorten(_hearthBackground);
    if (!event() || !_scale9Background) return;
    for (rt::DisplayObject* part :
         {_scale9Background, _extraScale9Background, _scaleBackground, _backgroundDetails})
        shorten(part);
    for (rt::DisplayObject* part : std::initializer_list<rt::DisplayObject*>{
             _containerButtonReplay, _containerButtonOk, _cornerStain, _adContainer})
        if (part) part->setY(part->y() - ROW_OF_HEARTS);
}

void LevelFailedBasePopup::prepareExplosion(rt::DisplayObject& slot) {
    slot.setVisible(false);
    _explosion = &slot.parent()->add<rt::FrameClip>(Singleton::assetManager().getTextures("exploding_heart_"),
                                                    EXPLOSION_FPS);
    _explosion->setName("explosion");
    _explosion->setLoop(false);
    _explosion->setTouchable(false);
    _explosion->alignPivot();
    _explosion->setPosition(slot.bounds().center());
    once(*_explosion, rt::COMPLETE, [this, slot = rt::Weak<rt::DisplayObject>(slot)] {
        slot.get()->setVisible(true);
        _explosion->setVisible(false);
    });
    if (Singleton::themeManager().currentSeasonalName() != ThemeManager::CHRISTMAS) return;
    Singleton::particleEffects().executePresetEffects(
        *_particleField, slot.boundsIn(*_particleField).center(),
        {"heartloss_stars_01", "heartloss_heart", "heartloss_starts_02", "heartloss_glow_burst",
         "heartloss_flash_burst_red"});
}

void LevelFailedBasePopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    ClassicLevelPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (!_explosion) return;
    _explosion->play();
    playSound(Sounds::SOUND_POPUP_LEVEL_FAILED);
}

// ---- winning the heart back ----

void LevelFailedBasePopup::loadLifeLostData() {
    const rt::Value settings = BootstrapConfig::getFeaturesConfig()->lifeLost;
    IronSourceManager& ads = Singleton::adVideoManager();
    LifeManager& lives = Singleton::lifeManager();
    const User& user = Singleton::user();
    const bool hasParts = _adContainerButton && _adFreeText && _purchaseHearthContainerButton &&
                          _purchaseHearthPrice && _hearthCount;
    if (!settings["enabled"].toBool() || !hasParts || lives.infiniteActive()) return;
    if (user.unlockedLevelId() <= ads.getAdPropertyConfig(VIDEO_ZONE, "levelGate").toInt()) return;
    const rt::Value chance =
        ads.getAdPropertyConfig(VIDEO_ZONE, "chance")[std::to_string(lives.numLife()) + "LivesLeft"];
    if (chance.isNothing()) return;

    const auto setting = [&](const char* key, const char* payersKey) {
        return settings[user.isPayer() ? payersKey : key];
    };
    const bool lucky = rt::runtime().random().chance(chance.toDouble()),
               video = ads.setUpAdOpportunity(VIDEO_ZONE);
    _adFreeText->setText(localized("ad_heart_back"));
    if (lucky && video && setting("adButtonEnabled", "payerAdButtonEnabled").toBool()) {
        tap(_adContainerButton, [this] { onVideo(); });
        return showOffer(_adContainerButton);
    }
    if (!setting("coinButtonEnabled", "payerCoinButtonEnabled").toBool()) return;
    const int amount = std::max(setting("hearthAmount", "payerHearthAmount").toInt(), 1);
    _buyHearthPrice = setting("hearthCost", "payerHearthCost").toInt();
    _purchaseHearthPrice->setText(std::to_string(_buyHearthPrice));
    _hearthCount->setText(std::to_string(amount));
    Singleton::trackingManager().appItemShowed(COIN_OFFER);
    tap(_purchaseHearthContainerButton, [this, amount] { buyHearts(amount); });
    showOffer(_purchaseHearthContainerButton);
}

void LevelFailedBasePopup::showOffer(ContainerButton* button) {
    _adContainer->setVisible(button);
    for (ContainerButton* offer : {_adContainerButton, _purchaseHearthContainerButton})
        offer->setVisible(offer == button);
    for (ContainerButton* usual : {_containerButtonReplay, _containerButtonOk})
        if (usual) usual->setVisible(!button);
    if (!button) return _particleField->removeEmitters();

    const rt::Rect face = button->boundsIn(*_particleField);
    for (const float y : {face.y, face.bottom()})
        Singleton::particleEffects().activatePresetLineEffects(*_particleField, {face.x, y},
                                                               {face.right(), y}, {"ad_button_sparkles"});
    if (_eventPrize)
        tween(*_eventPrize, 1).by(rt::Property::Y, -10).ease(rt::ease::SineInOut).endless().yoyo();
}

void LevelFailedBasePopup::onVideo() {
    onButtonClick(VIDEO_ZONE);
    if (Singleton::networkAvailable()) showOffer(nullptr);  // the video is offered only once
    Singleton::adVideoManager().playVideo(
        [weak = rt::Weak<LevelFailedBasePopup>(this)] {
            Singleton::rewardGeneralSystem().claimRewards({rewardNamed("lives", 1)}, VIDEO_ZONE,
                                                          Tracking::Off);  // playVideo reports the reward
            weak.with([](LevelFailedBasePopup& popup) { popup.onHeartsBack(1); });
        },
        VIDEO_ZONE, "lives", 1);
}

void LevelFailedBasePopup::buyHearts(int amount) {
    onButtonClick(COIN_OFFER);
    Singleton::trackingManager().appItemClicked(COIN_OFFER, gs::playerAlias(),
                                                Singleton::vantorMobile().deviceInfo().deviceToken);
    const RewardDef heart = rewardNamed("lives", amount);
    const AbstractStoreObject item{.type = heart.type,
                                   .name = heart.name,
                                   .amount = amount,
                                   .asset = heart.asset,
                                   .costOverride = double(_buyHearthPrice)};
    Singleton::purchaseFlowManager().buy(item, guarded([this, amount](bool bought) {
                                             if (bought) onHeartsBack(amount);
                                         }));
}

void LevelFailedBasePopup::onHeartsBack(int amount) {
    showOffer(nullptr);
    setHearts(Hearts::Reload);
    rt::make<RewardPopup>(rewardNamed("lives", amount))->displayPopUp();
}

// ---- leaving ----

void LevelFailedBasePopup::onGreenBtnClick() {
    if (!beginLeaving()) return;
    _forceExit = false;
    closePopUp();
    onPlay();
}

void LevelFailedBasePopup::onPlay() const {
    EventManager& events = Singleton::eventManager();
    const EventDef* played = events.flowEvent();
    if (!played && !_levelDef.source.empty()) played = events.getEvent(_levelDef.source);
    if (played && EventClock::isOver(*played)) return leaveLevel();
    if (played && played->eoc) return events.replayLevel(*played);
    if (played && played->territory)
        return bus().send(REQUEST_START_GAME, {.eventId = _eventId, .replay = true});
    if (played && played->minimap && !played->minimap->saveProgress && events.flowEvent() &&
        played->kind().road == EventKind::Trail)
        return events.mapFlowOf(*played).playLevel(-1, true);
    if (played && played->isPaidWithKeys()) {
        const auto node = std::size_t(played->progress().currentProgress);
        if (node < played->getGoals().size() &&
            Singleton::user().getKeyTotalAmount(played->id) < played->getGoals()[node].currencyAmount) {
            bus().send(NEXT_LEVEL);
            return bus().send(BACK_TO_MAP);
        }
    }
    bus().send(REPLAY_GAME, {.cancelCallback = [] { bus().send(EXIT_GAME); }});
}

void LevelFailedBasePopup::onExitClick() {
    if (!beginLeaving()) return;
    _forceExit = false;
    closePopUp();
    if (!Singleton::eventManager().returnToFlowMap()) leaveLevel();
}

void LevelFailedBasePopup::onExit() {
    afterInterstitial(PLACEMENT, [this] { closePopUp(); });
}

void LevelFailedBasePopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    testInstance = nullptr;
    beginLeaving();
    if (std::exchange(_forceExit, false)) leaveLevel();
    ClassicLevelPopup::closePopUp(std::move(closed), std::move(motion));
}

void GenericLevelFailedPopup::init() {
    LevelFailedBasePopup::init();
    const User& user = Singleton::user();
    if (_description && Singleton::lifeManager().infiniteActive())
        _description->setText(localized("inf_lives_body"));
    showHardMarks(user.getLevelValue("statsFails", _levelDef.numericId) == 1 &&
                  user.getLevelValue("statsAttempts", _levelDef.numericId) == 1);
}

}  // namespace game
