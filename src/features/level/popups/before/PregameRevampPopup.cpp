#include "features/level/popups/before/PregameRevampPopup.h"

#include "data/MathUtil.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/level/boosters/ChosenBoosters.h"
#include "features/level/popups/before/FTWBottomEventsElement.h"
#include "features/level/popups/before/FTWBottomOfferElement.h"
#include "features/level/popups/before/Pregame.h"
#include "features/level/popups/before/PregameBoosterRevampElement.h"
#include "features/level/popups/events/EventParts.h"
#include "features/level/popups/shared/FTWRevampBadgeElement.h"
#include "features/level/popups/shared/RewardsRevampElement.h"
#include "features/level/popups/shared/StarsElement.h"
#include "features/level/popups/wheels/HardLevelWheel.h"
#include "features/promotions/CriteriaManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/rewards/RewardPopup.h"
#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/SIWAManager.h"
#include "features/store/PiggyBankManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/story/Narrative.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "runtime/controls/Group.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/ThemeManager.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

namespace {

using Slot = PregameBoosterRevampElement;

constexpr std::string_view PLACEMENT = "Pregame", VIDEO_ZONE = Pregame::VIDEO_ZONE;
constexpr float SLOT_GAP = 10;

// The popup handles the click on this element's button.
class BottomFacebookElement : public UIBuilderUIElement {
public:
    BottomFacebookElement()
        : UIBuilderUIElement("BottomFacebookElement", "bottom_facebook_element", Scaling::ToParent) {}

private:
    void bind(rt::Binder& b) override { b.need("connectButton", _connectButton); }

    ContainerButton* _connectButton = nullptr;
};

bool showsBadge(const EventDef& event) {
    return event.kind().isInPregame && !event.isWeekendLeague() && !event.expired &&
           !Singleton::eventManager().isEventComplete(event);
}

}  // namespace

PregameRevampPopup::PregameRevampPopup(LevelDef level, RequestStartGameDef request)
    : RevampBasePopup(NAME, "pregame_revamp_popup", std::move(level), TopBar::None,
                      request.canBeClosed ? BackKey::Closes : BackKey::Ignored),
      _request(std::move(request)) {}

void PregameRevampPopup::bind(rt::Binder& b) {
    RevampBasePopup::bind(b);
    b.need("popupBackground", _popupBackground);
    b.need("levelText", _levelText);
    b.need("boostersTitle", _boostersTitle);
    b.need("hardContainer", _hardContainer);
    b.need("hardText", _hardText);
    b.need("spinBanner", _spinBanner);
    b.need("bubblesContainer", _bubblesContainer);
    b.need("tryBadgeContainer", _tryBadgeContainer);
    b.need("winStreakContainer", _winStreakContainer);
    b.need("starsContainer", _starsContainer);
    b.need("rewardsContainer", _rewardsContainer);
    b.need("popupContainer", _popupContainer);
    b.need("pregameBoostersLayout", _pregameBoostersLayout);
    b.need("bottomContainer", _bottomContainer);
    b.need("button_next", _button_next);
    b.need("exitButton", _exitButton);
    b.need("connectButton", _connectButton);
    b.need("firstPGB", _slotHolders[0]);
    b.need("secondPGB", _slotHolders[1]);
    b.need("thirdPGB", _slotHolders[2]);
}

void PregameRevampPopup::init() {
    RevampBasePopup::init();
    _winStreakContainer->setVisible(Singleton::eventManager().runningStreak());
    _exitButton->setVisible(_request.canBeClosed);
    _bottomContainer->setVisible(_request.canBeClosed);
    _playButtonX = _button_next->x();
    _popupContainerY = _popupContainer->y();
    initUI();
    prepareInterstitial(PLACEMENT);

    tap(_button_next, [this] { onPlayTriggered(); });
    waitAfterAPurchase(*_button_next);
    tap(_exitButton, [this] { onExit(); });
    tap(_connectButton, [this] { onConnect(); });
    on(bus(), NotificationType::BUY_PREGAME_BOOSTER,
       [this](const PregameBoosterWish& wish) { onBuyPGB(wish.pregameBoosterName); });
    on(FacebookManager::instance(), SocialEventType::LOGIN,
       [this] { Singleton::executeInForeground(guarded([this] { initUI(); })); });
}

void PregameRevampPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    RevampBasePopup::onDisplayPopUpTweenComplete(std::move(shown));
    Singleton::tutorialManager().checkAvailableTutorial(TutorialManager::PREGAME);
}

// ---- what it shows ----

void PregameRevampPopup::initUI() {
    _levelText->setText(levelTitle(EventParts::levelNumberOf(_levelDef.numericId)));
    setHeaderImage();
    setBadgeUI();
    setHardUI();
    setPregameBoostersUI();
    setStarsAndRewards();
    setBottomContainer();
}

void PregameRevampPopup::setHeaderImage() {
    std::string key = _levelDef.mode, variant;
    if (key == "boss_battle" || key == "collect_target") variant = firstGoalArmature();
    if (key == "order_fulfillment") variant = Singleton::themeManager().currentSeasonalName();
    if (!variant.empty()) key += "_" + variant;
    showHeader(FirstTryWinConfigVO::get()->pregamePopupHeader, key);
}

void PregameRevampPopup::setBadgeUI() {
    using Badge = FTWRevampBadgeElement;
    const FirstTryWinManager& rule = Singleton::firstTryWinManager();
    const int attemptsMade = rule.getLevelAttempt(_levelDef.numericId);
    _tryBadgeContainer->removeChildren();
    if (rule.getFirstWinAttempt(_levelDef.numericId) != 0 || attemptsMade >= 2) return;
    _tryBadgeContainer->add<Badge>(attemptsMade == 0 ? Badge::Try::First : Badge::Try::Second,
                                   Badge::Entrance::None);
}

void PregameRevampPopup::setHardUI() {
    showColorScheme(*_popupBackground);
    _hardContainer->setVisible(_isHard);
    _spinBanner->setVisible(HardLevelWheel::isToBeWon(_levelDef.numericId));
    if (_levelTreatment == HardLevelDataVO::SUPER_HARD)
        _hardText->setText(localized("superhard_level_ui_tag_SH"));
    _bubblesContainer->setTint(_isHard ? COLOR_HARD : COLOR_NORMAL);
}

void PregameRevampPopup::setPregameBoostersUI() {
    std::vector<std::string> boosters = _levelDef.pregame_boosters;
    std::erase(boosters, "magnet");
    _boostersTitle->setText(localized(boosters.empty() ? "pregame_boosters_soon" : "pregame_boosters_title"));
    const float slotWidth = (_pregameBoostersLayout->width() - 5 * SLOT_GAP) / 4;
    _pregameBoostersLayout->setArrangement({.kind = rt::Arrangement::Horizontal,
                                            .gap = SLOT_GAP,
                                            .hAlign = rt::HAlign::Center,
                                            .vAlign = rt::VAlign::Center});
    for (std::size_t i = 0; i < _slotHolders.size(); ++i) {
        _slotHolders[i]->removeChildren();
        _slotHolders[i]
            ->add<Slot>(i < boosters.size() ? boosters[i] : Slot::PRE_GAME_LOCKED)
            .scaleToWidth(slotWidth);
    }

    _videoSlot.with([](rt::DisplayObject& slot) { slot.dispose(); });
    if (!Pregame::offersVideoBooster(_levelDef.numericId, boosters)) return;
    auto& slot = _pregameBoostersLayout->add<Slot>(Slot::AD_PLACEMENT);
    slot.scaleToWidth(slotWidth);
    tap(&slot, [this] { onVideo(); });
    _videoSlot = slot;
}

void PregameRevampPopup::setStarsAndRewards() {
    const User& user = Singleton::user();
    const int attempt = Singleton::firstTryWinManager().getLevelAttemptFinalValue(_levelDef.numericId, 1);
    const bool pays = _levelDef.numericId == user.unlockedLevelId() && !user.isUserAtEOC();
    const LevelRewards rewards{.parentPopup = GamePopupType::PREGAME,
                               .attempt = pays ? attempt : LevelRewards::NO_ATTEMPT,
                               .piggyBankEnabled = Singleton::piggyBankManager().enabled(),
                               .narrativeEnabled = Singleton::narrativeManager().enabled()};
    _starsContainer->removeChildren();
    _starsContainer->add<StarsElement>(StarsElement::Options{.attempt = attempt, .hard = _isHard});
    _rewardsContainer->removeChildren();
    _rewardsContainer->add<RewardsRevampElement>(
        _levelDef, RewardsRevampElement::Options{.rewards = rewards, .hard = _isHard});
}

void PregameRevampPopup::setBottomContainer() {
    if (_bottomContainer->numChildren() > 1) _bottomContainer->childAt(1).dispose();
    const bool connected =
        Singleton::socialInterface().isFacebookConnected() || Singleton::siwaManager().isAppleConnected();
    rt::Ref<UIBuilderUIElement> element = makeBottomElement();

    _connectButton->setVisible(element && !connected);
    _button_next->setX(_playButtonX + (_connectButton->visible() ? _connectButton->width() : 0));
    if (!element && !connected) {
        element = rt::make<BottomFacebookElement>();
        tap(element.get(), [this] { onConnect(); });
    }
    _popupContainer->setY(_popupContainerY + (element ? 0 : _bottomContainer->height() / 3));
    _bottomContainer->setTouchable(bool(element));
    if (element) putAtBottom(std::move(element));
}

rt::Ref<UIBuilderUIElement> PregameRevampPopup::makeBottomElement() {
    const rt::Value offer = Singleton::criteriaManager().isValidCriteria("offers", "pregameOffer");
    if (!offer.isNothing())
        return rt::make<FTWBottomOfferElement>(offer, _isHard, guarded([this] { initUI(); }));
    std::vector<EventDef> events;
    std::ranges::copy_if(Singleton::eventManager().getActiveEvents(), std::back_inserter(events), showsBadge);
    if (events.empty() || !FirstTryWinConfigVO::get()->eventsBadges) return nullptr;
    return rt::make<FTWBottomEventsElement>(events);
}

void PregameRevampPopup::putAtBottom(rt::Ref<UIBuilderUIElement> element) {
    const rt::Rect area = _bottomContainer->localBounds();
    element->scaleToWidth(area.width);
    element->alignPivot();
    element->setPosition(area.center());
    _bottomContainer->addChild(std::move(element));
}

// ---- boosters ----

void PregameRevampPopup::onBuyPGB(std::string_view boosterName) {
    if (const auto item = Singleton::storeManager().getStoreItem("pregame_booster", boosterName))
        Singleton::purchaseFlowManager().askAndBuy(*item, guarded([this](bool) { setPregameBoostersUI(); }));
}

void PregameRevampPopup::onVideo() {
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
    _videoSlot.with([](rt::DisplayObject& slot) { slot.dispose(); });
    IronSourceManager& ads = Singleton::adVideoManager();
    const auto weights =
        rt::readRecord<rt::OrderedMap<double>>(ads.getAdPropertyConfig(VIDEO_ZONE, "boosterTypes"));
    const auto booster = rt::MathUtil::rouletteSelect(rt::runtime().random(), weights);
    if (!booster) return;
    const auto paid = [name = *booster, popup = rt::Weak<PregameRevampPopup>(this)] {
        Singleton::user().adjustBooster("pregame_booster", name, 1);
        popup.with([&](PregameRevampPopup& open) { open.onVideoPaid(name); });
    };
    ads.playVideo(paid, VIDEO_ZONE, rewardNamed(*booster, 1).name, 1);
}

void PregameRevampPopup::onVideoPaid(const std::string& boosterName) {
    if (isLeaving()) return;
    Singleton::service<ChosenBoosters>().choose(boosterName);
    const auto popup = rt::make<RewardPopup>(rewardNamed(boosterName, 1));
    popup->setExitCallback(guarded([this] { onPlayTriggered(); }));
    popup->displayPopUp();
}

// ---- leaving ----

// Signing in may bring another saved game, whose current level is not this one.
void PregameRevampPopup::onConnect() {
    _accountChange.cancel();
    _accountChange = once(bus(), rt::CHANGE, [this] {
        Singleton::user().setCurrentLevelId(_levelDef.numericId);
        initUI();
    });
    FacebookManager::instance().loginWithCallback({.source = "social_connect_from_high_score"}, [](auto) {});
}

void PregameRevampPopup::onPlayTriggered() {
    if (isBusy()) return;
    if (_request.playCallback) _request.playCallback();
    Singleton::sessionFlags().isNormalLevel = true;
    const auto play = [this] {
        closeThen([start = StartGameDef{_levelDef, _request.replay}] { Pregame::onPlayCallback(start); });
    };
    if (showInterstitial(PLACEMENT, play)) return;
    bus().send(NotificationType::PREGAME_PLAY_BUTTON);
    play();
}

void PregameRevampPopup::closePopUpFromBackButton() {
    if (!isBusy() && !Pregame::isOnLevelScreen() &&
        Singleton::tutorialManager().currentType() != TutorialManager::PREGAME)
        onExit();
}

void PregameRevampPopup::onExit() {
    if (!beginLeaving()) return;
    Singleton::service<ChosenBoosters>().clear();
    Pregame::announceCancel();
    if (_request.cancelCallback) _request.cancelCallback();
    closePopUp();
}

}  // namespace game
