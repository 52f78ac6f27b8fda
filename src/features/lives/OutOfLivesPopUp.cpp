#include "features/lives/OutOfLivesPopUp.h"

#include "data/Log.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/maps/EventMapPopup.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/lives/HeartsFromFriends.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/CriteriaManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/social/inbox/InboxManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/offers/HeartBackOfferPopup.h"
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/ScreenID.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/HeartRebalanceConfigVO.h"
#include "services/player/LifeManager.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "services/sound/SoundIds.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr rt::Logger VIDEO_LOG = rt::getLogger("adops.video");
constexpr std::string_view VIDEO_ZONE = "OOL";
constexpr rt::Milliseconds HEART_BACK_PAUSE = 86'400'000;
const SavedMembers HEART_BACK{"features.HeartReBalance", {{"requiredTimeLapse", Take::Further, When::Due}}};

void backToWorldMap() {
    bus().send(EXIT_GAME);
}

}  // namespace

OutOfLivesPopUp::OutOfLivesPopUp(std::string_view origin, rt::Action play)
    : LivesShopPopup(NAME, Singleton::adVideoManager().setUpAdOpportunity(VIDEO_ZONE) ? "outoflives_adsense"
                                                                                      : "outoflives"),
      _origin(origin), _play(std::move(play)) {}

OutOfLivesPopUp* OutOfLivesPopUp::testInstance() {
    auto* popup = dynamic_cast<OutOfLivesPopUp*>(FLPopUpManager::getCurrentPopUp());
    return popup && !popup->isClosing() ? popup : nullptr;
}

void OutOfLivesPopUp::bind(rt::Binder& b) {
    LivesShopPopup::bind(b);
    b.need("Buy_button", _Buy_button);
    b.need("Ask_button", _Ask_button);
    b.maybe("Inbox_button", _Inbox_button);
    b.need("button_close", _button_close);
    b.maybe("adsense_button", _adsense_button);
    b.need("lifeToBuy", _lifeToBuy);
    b.need("buyCostTF", _buyCostTF);
    b.need("buttonHeart", _buttonHeart);
    b.need("content", _content);
}

void OutOfLivesPopUp::init() {
    _activeScreen = ScreenID::active();
    Singleton::popupFlowManager().setShown(PopupFlowManager::OUT_OF_LIVES);
    LivesShopPopup::init();
    const AbstractStoreObject item = offer();
    _lifeToBuy->setText(HeartRebalanceConfigVO::get()->livesRefill ? localized("lives_refill")
                                                                   : std::to_string(item.amount));
    _price = item.cost();
    _refillButton = _Buy_button;
    _buyCostTF->setText(std::to_string(item.price()));
    offerTheInbox();

    tap(_Buy_button, [this] { onBuy(); });
    tap(_Ask_button, [this] { onAsk(); });
    tap(_Inbox_button, [this] { onOpenInbox(); });
    tap(_adsense_button, [this] { onVideo(); });
    tap(_button_close, [this] { onExit(); });
    _listening.on(bus(), START_SCROLLING_SCREEN, [this] {
        _preventCRMFromOpening = true;
        onExit();
    });
    _listening.on(Singleton::lifeManager(), LifeManager::LIFE_CHANGED_ON_TIMER, [this] {
        const bool isOnTop = FLPopUpManager::getCurrentPopUp() == this;
        if (_isBusy || !isOnTop || LifeStoreObject::getAmountToMax() > 0) return;
        isOverALevel() ? closeThen(std::move(_play)) : closePopUp();
    });
}

void OutOfLivesPopUp::onDisplayPopUpTweenComplete(rt::Action shown) {
    LivesShopPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (isClosing()) return;
    _topBar.show(*this, "lives");
    _listening.on(Singleton::lifeManager(), LifeManager::CHANGE, [this] { checkLives(); });
    checkLives();
}

// Goes on to the level if there is a heart, but not while another popup is above, such as the coin store.
void OutOfLivesPopUp::checkLives() {
    if (_isBusy || Singleton::lifeManager().numLife() == 0) return;
    whenNothingIsAbove([this] {
        if (!_isBusy && !isClosing()) closeThen(std::move(_play));
    });
}

bool OutOfLivesPopUp::isOverALevel() const {
    return _activeScreen == ScreenID::GAME_MAIN_SCREEN;
}

// ---- the refill ----

AbstractStoreObject OutOfLivesPopUp::offer() {
    AbstractStoreObject item = refill();
    if (const auto config = HeartRebalanceConfigVO::get(); config->livesRefill)
        item.costOverride = item.price_per_unit = config->livesRefillCost;  // 0 is a valid price
    return item;
}

void OutOfLivesPopUp::onBuy() {
    if (_isBusy || isClosing()) return;
    onButtonClick("buy");
    AbstractStoreObject item = offer();
    if (item.amount == 0) return closeThen(std::move(_play));
    item.costOverride = item.price_per_unit = _price;

    _isBusy = _preventCRMFromOpening = true;
    Singleton::purchaseFlowManager().buy(item, _listening.guarded([this, hearts = item.amount](bool bought) {
        whenNothingIsAbove([this, bought, hearts] { onPurchaseComplete(bought, hearts); });
    }));
    if (_origin == MAP) return closePopUp();
    if (!isClosing()) _content->setVisible(false);
}

// After a player has bought coins for the refill, PurchaseCompletePopup is still above this popup.
void OutOfLivesPopUp::whenNothingIsAbove(rt::Action action) {
    _awaitingTheTop.cancel();
    if (FLPopUpManager::getCurrentPopUp() == this) return action();
    _awaitingTheTop = _listening.everyFrame([this, action = std::move(action)](double) {
        if (FLPopUpManager::getCurrentPopUp() != this) return;
        _awaitingTheTop.cancel();
        action();
    });
}

void OutOfLivesPopUp::onPurchaseComplete(bool bought, int hearts) {
    if (ScreenID::active() == ScreenID::MAIN_MAP_SCREEN)
        return bought ? flyHeart(hearts, *_buttonHeart, std::move(_play)) : closePopUp();
    if (bought) playSound(SoundIds::SOUND_MORE_LIVES_PURCHASED);
    closeThen(std::move(_play));
}

// ---- the video ----

void OutOfLivesPopUp::onVideo() {
    VIDEO_LOG.debug("Video Requested: AdColony Video request");
    _awaitingVideo.cancel();
    _awaitingVideo = _listening.once(bus(), REWARD_VIDEO_FAIL, [this] { onVideoFailed(); });

    // A watched video pays even if the popup has closed meanwhile.
    const auto paid = [origin = _origin, popup = rt::Weak(*this)] {
        VIDEO_LOG.debug("Video Success: AdColony Video played sucessfully");
        StoreManager::iapAuditLogger.info("AdColony bonus awarded");
        popup.with([](OutOfLivesPopUp& open) { open._isBusy = true; });
        Singleton::lifeManager().addALifeFromVideo();
        if (GameConfig::SHOW_VIDEO_AD_SUCCESS) {
            rt::make<GenericPopup>(localized("view_vid_success_title"), localized("view_video_complete"), "",
                                   [origin] { startLevel(origin); })
                ->displayPopUp();
        } else {
            startLevel(origin);
        }
        popup.with([](OutOfLivesPopUp& open) {
            open.closeThen([] { Singleton::crmManager().afterRequestLives(); });
        });
    };
    Singleton::adVideoManager().playVideo(paid, VIDEO_ZONE, GameConfig::REWARD_CURRENCY,
                                          GameConfig::VIDEO_AD_REWARD_AMOUNT);
}

void OutOfLivesPopUp::onVideoFailed() {
    StoreManager::iapAuditLogger.info("AdColony bonus error: the video did not play to its end");
    VIDEO_LOG.error("Video Failure: AdColony Video Failure");
    rt::make<GenericPopup>(localized("view_vid_failure_title"), localized("view_video_failure_1"))
        ->displayPopUp();
}

// ---- friends ----

void OutOfLivesPopUp::onAsk() {
    constexpr auto WISH = HeartsFromFriends::Wish::AskOrInvite;
    if (!isOverALevel()) return closeThen([] { HeartsFromFriends::start(WISH); });
    HeartsFromFriends::startAtHome(WISH);
    closeThen(backToWorldMap);
}

// If a heart already waits in the inbox, shows the inbox button instead of the one that asks friends.
void OutOfLivesPopUp::offerTheInbox() {
    if (!_Inbox_button) return;
    const bool hasHeart = std::ranges::any_of(InboxManager::instance().data(),
                                              [](const auto& letter) { return letter->giftType == "life"; });
    _Inbox_button->parent()->setVisible(hasHeart);
    _Ask_button->parent()->setVisible(!hasHeart);
}

void OutOfLivesPopUp::onOpenInbox() {
    closeThen([overALevel = isOverALevel()] {
        if (overALevel) backToWorldMap();
        bus().send(DISPLAY_MAIL_SLIDEOUT);
    });
}

// ---- leaving ----

void OutOfLivesPopUp::onExit() {
    if (isClosing()) return;
    const bool goesHome = isOverALevel() && !EventMapPopup::isUp() && !offerHeartBack();
    closePopUp();
    if (goesHome) backToWorldMap();
}

bool OutOfLivesPopUp::offerHeartBack() {
    const std::string id =
        Singleton::criteriaManager().isValidCriteria("offers", "heartBack")["storeObjectId"].toString();
    const auto item = Singleton::storeManager().getStoreItem(id, id);
    if (!item) return false;
    const auto popup = rt::make<HeartBackOfferPopup>(*item);
    popup->setExitCallback(backToWorldMap);
    popup->insertFirstInQueue();
    Singleton::user().setFeatureData(UserData::F_HEART_RE_BALANCE, UserData::DM_REQUIRED_TIME_LAPSE,
                                     rt::now() + HEART_BACK_PAUSE);
    return true;
}

void OutOfLivesPopUp::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    if (_adsense_button) rt::stopTweens(*_adsense_button);
    const bool tellsCampaigns = !_preventCRMFromOpening;
    LivesShopPopup::closePopUp(std::move(closed), std::move(motion));
    if (tellsCampaigns) Singleton::crmManager().outOfLives();
}

// ---- on to the level ----

void OutOfLivesPopUp::playOn() {
    EventManager& events = Singleton::eventManager();
    const EventDef* flow = events.flowEvent();
    if (flow && flow->kind().road == EventKind::Trail)
        return events.mapFlowOf(*flow).playLevel(-1, !EventMapPopup::isUp());

    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(Singleton::user().currentLevelId());
    const EventDef* event = level ? events.getEvent(level->source) : nullptr;
    if (event && event->eoc) return events.replayLevel(*event);
    if (event && event->territory)
        return bus().send(REQUEST_START_GAME,
                          {.eventId = event->id, .replay = true, .cancelCallback = backToWorldMap});
    bus().send(REPLAY_GAME, {.cancelCallback = backToWorldMap});
}

void OutOfLivesPopUp::startLevel(std::string_view origin) {
    if (origin != MINIMAP_EVENT) return playOn();
    EventManager& events = Singleton::eventManager();
    if (const EventDef* event = events.flowEvent(); event && event->kind().road == EventKind::Trail)
        events.mapFlowOf(*event).showMapPopup();
}

}  // namespace game
