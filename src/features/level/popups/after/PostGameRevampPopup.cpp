#include "features/level/popups/after/PostGameRevampPopup.h"

#include "features/events/CiclingEventsElement.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/popups/after/StarsRevampElement.h"
#include "features/level/popups/events/EventParts.h"
#include "features/level/popups/shared/FTWRevampBadgeElement.h"
#include "features/level/popups/shared/RewardsRevampElement.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/store/PiggyBankManager.h"
#include "features/story/Narrative.h"
#include "features/tutorial/TutorialManager.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/RewardNotifications.h"
#include "services/player/RoundRecord.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

namespace {

constexpr std::string_view PLACEMENT = "Postgame";
constexpr float BADGE_SCALE = 1.2f, CLOSE_IMAGE_SCALE = 0.6f;
constexpr float CONFETTI_HEIGHT = 0.33f;
constexpr double BUTTONS_SECONDS = 0.5;
constexpr double LONGEST_SHOW = 4;  // the buttons appear by then in any case

// The active events. An event without a home popup is left out until it has been explained to the player.
EventList eventsWithABar() {
    EventList events = Singleton::eventManager().getActiveEvents();
    std::erase_if(events, [](const EventDef& event) {
        return event.kind().home.empty() && !event.progress().hasShown(UserEventProgressVO::EXPLAINED);
    });
    return events;
}

}  // namespace

void PostGameRevampPopupController::onClose(const LevelDef& level) {
    EventManager& events = Singleton::eventManager();
    const EventDef* flow = events.getActiveEventById(Singleton::sessionFlags().minimapCurrentFlow);
    if (flow && flow->kind().hasATrail()) return events.mapFlowOf(*flow).progressFlow();
    if (flow && flow->kind().road == EventKind::Run) return;
    bus().send(NotificationType::NEXT_LEVEL, {level.source});
}

PostGameRevampPopup::PostGameRevampPopup(LevelResult result)
    : RevampBasePopup(NAME, "postgame_revamp_popup", std::move(result.level)) {}

void PostGameRevampPopup::bind(rt::Binder& b) {
    RevampBasePopup::bind(b);
    b.need("popup", _popup);
    b.need("levelLabel", _levelLabel);
    b.need("buttonMap", _buttonMap);
    b.need("closeButtonImage", _closeButtonImage);
    b.need("ciclingEvents", _ciclingEvents);
    b.need("popupBackground", _popupBackground);
    b.need("popupBackgroundHard", _popupBackgroundHard);
    b.need("popupBackgroundSmall", _popupBackgroundSmall);
    b.need("popupBackgroundHardSmall", _popupBackgroundHardSmall);
    b.need("popupBg", _popupBg);
    b.need("popupBgSmall", _popupBgSmall);
    b.need("levelLabelSmallPosition", _levelLabelSmallPosition);
    b.need("headerImageSmallPosition", _headerImageSmallPosition);
    b.need("popupAlternativePosition", _popupAlternativePosition);
    b.maybe("buttonFacebook", _buttonFacebook);
    b.maybe("offer", _offer);
    const auto needMovable = [&b](std::string_view name, std::string_view markerName, Movable& movable) {
        b.need(name, movable.part);
        b.need(markerName, movable.smallPosition);
    };
    needMovable("buttonClose", "buttonCloseSmallPosition", _buttonClose);
    needMovable("buttonMapContainer", "buttonMapSmallPosition", _buttonMapContainer);
    needMovable("rewardsContainer", "rewardsContainerSmallPosition", _rewardsContainer);
    needMovable("starsContainer", "starsContainerSmallPosition", _starsContainer);
    needMovable("badgePosition", "badgePositionSmall", _badgePosition);
}

// ---- the show ----

void PostGameRevampPopup::init() {
    RevampBasePopup::init();
    prepareInterstitial(PLACEMENT);
    const EventDef* event = Singleton::eventManager().getEvent(_levelDef.source);
    _levelLabel->setText(event ? localized(event->title)
                               : levelTitle(EventParts::numberPlayed(_levelDef.numericId)));
    showHeader(FirstTryWinConfigVO::get()->postgamePopupHeader, resultHeaderKey());
    bool laidOutWithExtras = false;
    for (rt::DisplayObject* extra : {_buttonFacebook, _offer}) {
        if (!extra) continue;
        laidOutWithExtras |= extra->visible();
        extra->setVisible(false);
    }

    _closeButtonImage->setScale(0);
    _buttonMap->setScale(0);
    _buttonClose.part->setTouchable(false);
    once(bus(), NotificationType::REWARDS_BOUNCE_FINISH, [this] { showButtons(); });
    once(bus(), NotificationType::START_BADGE_ANIMATION, [this] { onStarsCounted(); });
    after(LONGEST_SHOW, [this] {
        showButtons();
        onStarsCounted();
    });
    tap(_buttonClose.part, [this] { onExit(); });
    tap(_buttonMap, [this] {
        bus().send(NotificationType::BACK_TO_MAP);
        afterInterstitial(PLACEMENT, [this] { closePopUp(); });
    });

    _ciclingStrip = &_ciclingEvents->add<CiclingEventsElement>(eventsWithABar());
    _compact = !_ciclingStrip->isActive();
    setBackgrounds();
    if (_compact)
        useCompactLayout();
    else if (!laidOutWithExtras)
        _popup->setY(_popupAlternativePosition->y());
    addParticleField();
    addStars();
    addRewards();
    addBadge();
}

void PostGameRevampPopup::setBackgrounds() {
    _popupBackground->setVisible(!_compact && !_isHard);
    _popupBackgroundHard->setVisible(!_compact && _isHard);
    _popupBackgroundSmall->setVisible(_compact && !_isHard);
    _popupBackgroundHardSmall->setVisible(_compact && _isHard);
    _popupBg->setVisible(!_compact);
    _popupBgSmall->setVisible(_compact);
}

void PostGameRevampPopup::useCompactLayout() {
    for (const Movable& movable :
         {_buttonClose, _buttonMapContainer, _rewardsContainer, _starsContainer, _badgePosition}) {
        movable.part->setY(movable.smallPosition->y());
    }
    _levelLabel->setY(_levelLabelSmallPosition->y());
    if (!_headerImage) return;
    _headerImage->alignPivot(0.5f, 0);
    _headerImage->setY(_headerImageSmallPosition->y());
    _headerImage->setScale(_headerImageSmallPosition->scale());
}

void PostGameRevampPopup::addStars() {
    const int firstWin = Singleton::firstTryWinManager().getFirstWinAttempt(_levelDef.numericId);
    auto& stars = _starsContainer.part->add<StarsRevampElement>(firstWin, _isHard);
    on(stars, StarsRevampElement::STAR_LANDED, [this](rt::Point where) { celebrate(where); });
}

void PostGameRevampPopup::addRewards() {
    const int id = _levelDef.numericId;
    const LevelRewards rewards{.parentPopup = GamePopupType::POSTGAME,
                               .attempt = LevelRewards::paysThisRound(_levelDef)
                                              ? Singleton::firstTryWinManager().getFirstWinAttempt(id)
                                              : LevelRewards::NO_ATTEMPT,
                               .piggyBankEnabled = Singleton::piggyBankManager().hasPaidFor(_levelDef),
                               .narrativeEnabled = Singleton::narrativeManager().enabled(),
                               .tutorialRewardEnabled = !LevelRewards::paysAgain(_levelDef) &&
                                                        Singleton::tutorialManager().hasTutorial(
                                                            "FTUE_LEVEL_" + std::to_string(id))};
    auto& strip = _rewardsContainer.part->add<RewardsRevampElement>(
        _levelDef, RewardsRevampElement::Options{.rewards = rewards, .hard = _isHard, .videoAds = true});
    on(strip, RewardsRevampElement::VIDEO_REQUESTED, [this] { trackClick("pgba_ads", {}, "pgba_"); });
}

void PostGameRevampPopup::addBadge() {
    using Badge = FTWRevampBadgeElement;
    const FirstTryWinManager& rule = Singleton::firstTryWinManager();
    const int attempts = rule.getLevelAttempt(_levelDef.numericId);
    if (attempts != rule.getFirstWinAttempt(_levelDef.numericId) || attempts > 2) {
        return bus().send(NotificationType::START_BOUNCE_REWARDS);
    }
    _badgePosition.part->add<Badge>(attempts == 1 ? Badge::Try::First : Badge::Try::Second,
                                    Badge::Entrance::Stamped);
    _badgePosition.part->setScale(BADGE_SCALE);
}

void PostGameRevampPopup::celebrate(rt::Point starOnStage) {
    ParticleEffects& effects = Singleton::particleEffects();
    effects.executePresetEffects(*_particleField, _particleField->globalToLocal(starOnStage),
                                 {"postGameStarRing1", "postGameStarParticles"});
    if (std::exchange(_celebrating, true)) return;
    playLayoutTweens("onStar");

    // The confetti falls in front of the stars but behind the panel, which stays readable.
    auto& confetti =
        _popup->addChildAt(rt::make<ParticleField>(), _popup->indexOf(*_starsContainer.part) + 1);
    confetti.run(ParticleField::POPUP);
    const rt::Rect area = _sprite->localBounds();
    effects.confettiBlast(confetti, 0, CONFETTI_HEIGHT, area);
    effects.activatePresetLineEffects(confetti, area.origin(), {area.right(), area.y},
                                      {"confettiRainRed", "confettiRainGreen", "confettiRainBlue",
                                       "confettiRainYellow", "confettiRainPurple"});
}

void PostGameRevampPopup::showButtons() {
    if (_buttonClose.part->touchable()) return;
    _buttonClose.part->setTouchable(true);
    tween(*_closeButtonImage, BUTTONS_SECONDS).scale(CLOSE_IMAGE_SCALE).ease(rt::ease::BackOut);
    tween(*_buttonMap, BUTTONS_SECONDS).scale(1).ease(rt::ease::BackOut);
    tween(*_buttonMapContainer.part, 1).scale(0.9f, 0.95f).ease(rt::ease::SineInOut).endless().yoyo();
    payEventRewards();
}

void PostGameRevampPopup::onStarsCounted() {
    _starsCounted = true;
    payEventRewards();
}

// ---- what the events pay ----

void PostGameRevampPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    RevampBasePopup::onDisplayPopUpTweenComplete(std::move(shown));
    _ciclingStrip->init();
}

// The events' chests rise over the stars, so they wait until the level's own prizes have been counted.
void PostGameRevampPopup::payEventRewards() {
    const bool allCounted = _starsCounted && _buttonClose.part->touchable();
    if (!allCounted || std::exchange(_eventsPaid, true)) return;
    bool rewardOnShow = false;
    for (const EventDef& event : Singleton::eventManager().getActiveEvents({.filterCompleted = true})) {
        if (event.fakePvp) {
            Singleton::eventRewardManager().showReward(event);
            rewardOnShow = true;
        } else if (event.pvp && !event.isWeekendLeague()) {
            _versusEvents.push_back(event.id);
        }
    }
    if (rewardOnShow)
        once(bus(), NotificationType::REWARD_ANIMATION_FINISHED, [this] { payNextVersusEvent(); });
    else
        payNextVersusEvent();
}

void PostGameRevampPopup::payNextVersusEvent() {
    for (; !_versusEvents.empty(); _versusEvents.pop_front()) {
        const EventDef* event = Singleton::eventManager().getConfiguredEvent(_versusEvents.front());
        const auto reached =
            event ? Singleton::eventRewardManager().goalsToShow(*event) : EventRewardManager::GoalIds();
        _milestones.assign(reached.begin(), reached.end());
        if (_milestones.empty()) continue;
        showNextMilestone();
        _milestoneWatch.on(bus(), NotificationType::CLOSE_POPUP, [this] { onMilestoneSeen(); });
        return;
    }
}

void PostGameRevampPopup::showNextMilestone() {
    const std::string milestone = _milestones.front();
    _milestones.pop_front();
    EventRewardManager::openChest(_versusEvents.front(), milestone);
}

void PostGameRevampPopup::onMilestoneSeen() {
    if (!_milestones.empty()) return showNextMilestone();
    _milestoneWatch.end();
    _versusEvents.pop_front();
    bus().send(NotificationType::ALL_EVENT_REWARDS_CLAIMED_IN_POST_GAME);
    payNextVersusEvent();
}

// ---- leaving ----

void PostGameRevampPopup::onExit() {
    if (isLeaving()) return;
    bus().send(NotificationType::BACK_TO_MAP);
    closePopUp();
}

void PostGameRevampPopup::closePopUpFromBackButton() {
    if (!isBusy()) closePopUp();
}

void PostGameRevampPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (!beginLeaving()) return;
    PostGameRevampPopupController::onClose(_levelDef);
    RevampBasePopup::closePopUp(std::move(closed), std::move(motion));
}

}  // namespace game
