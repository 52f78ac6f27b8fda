#include "features/hub/badges/EventBaseBadge.h"

#include "features/collections/MysteryBoxLoaderController.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/Contests.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/UnseenPrizes.h"
#include "services/analytics/TrackingManager.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {

void EventBaseBadge::setImage() {
    TimeBadge::setImage();
    replacePlaceholder(rt::make<rt::Image>(texture(_eventDef.badgeImage)));
}

// Skips TimeBadge's version, which stops the countdown while the game is in the background. The badge leaves
// after a popup has shown the event's end.
void EventBaseBadge::initListeners() {
    BaseBadge::initListeners();
    on(bus(), NotificationType::POPUP_QUEUE_EMPTY, [this] {
        if (getTimeLeft() <= 0 && _eventDef.progress().shownCompleted) outAnimation();
    });
}

double EventBaseBadge::getTimeLeft() const {
    const EventDef& event = latest();
    const bool isOn = event.enabled && event.startTime <= double(rt::now());
    return (isOn ? event.endTime : 0) - rt::now();
}

void EventBaseBadge::setTimer() {
    Singleton::eventManager().watch(_eventDef.id);
    TimeBadge::setTimer();
}

void EventBaseBadge::onBadgeClicked() {
    turnOffMarks();
    setLoadComponentsAssets();
    trackBadgeClick();
    if (getTimeLeft() <= 0) return onClickTimeExpired();
    if (Singleton::popupFlowManager().eventIntroPopup(latest())) return;
    // A territory's popups stay open: its introduction may be showing, with its map next in the queue.
    if (!_eventDef.territory) bus().send(NotificationType::FORCE_CLOSE_POPUPS);
    onClickPopup();
}

void EventBaseBadge::onClickPopup() {
    Singleton::popupFlowManager().eventPlayPopup(latest());
}

void EventBaseBadge::onClickTimeExpired() {
    FLPopUpManager::clearQueue();
    layout().setTouchable(false);
    showRewards();
    if (!FLPopUpManager::getCurrentPopUp() && FLPopUpManager::queueLength() == 0) return outAnimation();
    once(bus(), NotificationType::CLOSE_POPUP, [this] { outAnimation(); });
    once(bus(), NotificationType::POPUP_QUEUE_EMPTY, [this] { outAnimation(); });
}

const EventDef& EventBaseBadge::latest() const {
    const EventDef* configured = Singleton::eventManager().getConfiguredEvent(_eventDef.id);
    return configured ? *configured : _eventDef;
}

void EventBaseBadge::markEndAsShown() const {
    UserEventProgressVO::edit(_eventDef.id,
                              [](UserEventProgressVO& progress) { progress.shownCompleted = true; });
}

// If the server has not sent the final ranks yet, only requests them. The badge returns at a later arrival.
void EventBaseBadge::tellTheEndOfTheContest() const {
    if (!Singleton::eventRewardManager().payEnding(latest()))
        return latest().leaderboard ? Contests::instance().getRewards(latest())
                                    : Contests::instance().calculateRewards(latest());
    if (!latest().progress().shownCompleted) Singleton::popupFlowManager().queueEventEndPopup(_eventDef.id);
}

void EventBaseBadge::setLoadComponentsAssets() const {
    Singleton::mysteryBoxLoaderController().unloadAllSets();
    for (const EventGoalDef& goal : _eventDef.getGoals()) loadComponentAssets(goal);
}

void EventBaseBadge::loadComponentAssets(const EventGoalDef& goal) {
    loadRewards(goal.rewards);
    loadRewards(goal.cachedRewards);
}

void EventBaseBadge::loadRewards(const std::vector<RewardDef>& rewards) {
    Singleton::mysteryBoxLoaderController().loadSetsOf(rewards);
}

void EventBaseBadge::hasUnshownEndPopup() {
    const UserEventProgressVO progress = _eventDef.progress();
    if (progress.completed || progress.shownCompleted || !_eventDef.expired) return;
    if (Singleton::user().unlockedLevelId() >= _eventDef.minLevel) useCheckMark();
}

// ---- with a leaderboard ----

void PvPBaseBadge::init() {
    EventBaseBadge::init();
    hasUnshownEndPopup();
}

void PvPBaseBadge::onClickPopup() {
    const std::string leaderboard = _eventDef.getClass("leaderboard");
    if (leaderboard.empty() || !NamedPopups::display(leaderboard, {.eventId = _eventDef.id}))
        EventBaseBadge::onClickPopup();
}

void PvPBaseBadge::onTimeExpires() {
    if (_eventDef.progress().getScoreForEvent(_eventDef.type) <= 1) return outAnimation();
    clearTimer();
    useCheckMark(When::Direct);
}

// The popup of an event's end offers the same prize; only the first claim pays.
void PvPBaseBadge::showRewards() {
    if (_eventDef.pvp) tellTheEndOfTheContest();
    if (_eventDef.fakePvp) showFakeVersusRewards();
}

void PvPBaseBadge::showFakeVersusRewards() {
    Contests::instance().calculateFinalRewards(_eventDef);
    if (!Singleton::eventRewardManager().payEnding(latest())) return;  // false until the rivals are known
    EventRewardManager::noteEndingAsShown(latest());
    const std::string key = EventRewardManager::finalClaimOf(_eventDef.id);
    if (UnseenPrizes::goodsOf(key).empty()) return;
    UnseenPrizes::forget(key);
    NamedPopups::display("EventEndPopup", {.eventId = _eventDef.id});
}

// ---- with a map ----

void MiniMapBaseBadge::trackBadgeClick() const {
    trackTap(_eventDef.type, int(_eventDef.progress().currentProgress));
}

void MiniMapBaseBadge::onClickTimeExpired() {
    UserEventProgressVO::edit(_eventDef.id, [](UserEventProgressVO& progress) { progress.completed = true; });
    EventBaseBadge::onClickTimeExpired();
}

// ---- the factory ----

std::string EventBadgeFactory::keyOf(const EventDef& event) {
    return event.type + (event.isPaidWithKeys() ? "BnB" : event.subtype);
}

rt::Ref<IBadge> EventBadgeFactory::create(const EventDef& event) const {
    const Classes::Factory* factory = Classes::find(keyOf(event));
    return factory ? (*factory)(event, _badgesScheduler) : nullptr;
}

}  // namespace game
