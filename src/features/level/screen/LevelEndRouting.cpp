#include "features/level/screen/LevelEndRouting.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/popups/wheels/BonusMultSpinner.h"
#include "features/level/popups/wheels/HardLevelSpinner.h"
#include "features/level/round/RoundLedger.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/rewards/UnseenPrizes.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/AttributionNotifications.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"

namespace game::LevelEndRouting {
namespace {

using namespace NotificationType;

const std::string& mapFlow() {
    return Singleton::sessionFlags().minimapCurrentFlow;
}

const EventDef* eventOf(const LevelDef& level) {
    const EventDef* ofTheFlow = Singleton::eventManager().getActiveEventById(mapFlow());
    return ofTheFlow ? ofTheFlow : Singleton::eventManager().getEvent(level.source);
}

// Sets `oldLevelPlayed` in all live events. While true, events that count only new levels count nothing.
void markOldLevelPlayed(bool isOld) {
    for (const EventDef& event : Singleton::eventManager().getActiveEvents())
        if (event.progress().oldLevelPlayed != isOld)
            UserEventProgressVO::edit(event.id, [isOld](auto& progress) { progress.oldLevelPlayed = isOld; });
}

void sendMilestones(int levelId) {
    const int unlocked = Singleton::user().unlockedLevelId();
    if (levelId == 10 && unlocked == 11) bus().send(ADX_SIGNUP);
    if (levelId == 39 && unlocked == 40) bus().send(ADX_SIGNUP2);
    if (levelId == GameConfig::LAST_FTUE_LEVEL) bus().send(FINAL_TUTORIAL_COMPLETE);
}

void afterWinOnEventMap(const LevelResult& result, const EventDef& event) {
    EventManager& events = Singleton::eventManager();
    if (event.isHardNode(result.level.numericId)) {
        rt::make<BonusMultSpinner>(result)->displayPopUp();
        events.setHardLevel(event, EventManager::HardNode::Move);
    } else {
        Singleton::popupFlowManager().showLevelCompletePopup(result);
    }
    UserEventProgressVO::edit(event.id, [](auto& progress) { progress.lastLevelWon = true; });
}

}  // namespace

bool mayBeTuned(const LevelDef& level) {
    if (!mapFlow().empty()) return false;
    const EventDef* source = Singleton::eventManager().getEvent(level.source);
    return level.source.empty() || (source && source->eoc);
}

void noteLevelStart(const LevelDef& level) {
    const EventDef* endOfContent = Singleton::eventManager().getActiveEvent(EventTypes::EVENT_TYPE_EOC);
    if (endOfContent && endOfContent->eoc && level.source == endOfContent->id)
        bus().send(DTE_LEVEL_START, {.event = endOfContent->id, .levelId = level.numericId});
    markOldLevelPlayed(level.numericId < Singleton::user().unlockedLevelId());
}

void noteLevelEnd() {
    markOldLevelPlayed(false);
}

void bookWin(const LevelDef& level, bool wasAtEndOfContent) {
    if (RoundLedger::isTryOut()) return;
    User& user = Singleton::user();
    FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    user.setFirstWinAttempt(level.numericId);
    firstTry.setFirstWinAttempt(level.numericId, user.getLevelValue("statsAttempts", level.numericId));
    firstTry.claimExtraRewards(level, wasAtEndOfContent);
}

void afterWin(const LevelResult& result) {
    PopupFlowManager& popups = Singleton::popupFlowManager();
    const SessionFlagsVO& session = Singleton::sessionFlags();
    if (session.aiMode || session.levelFastTest) {
        UnseenPrizes::forgetTheWin();
        return popups.showLevelResultData(true);
    }

    sendMilestones(result.level.numericId);
    if (const auto loot = HardLevelWheel::owedLoot())
        return rt::make<HardLevelSpinner>(*loot, result)->displayPopUp();
    if (const EventDef* flow = Singleton::eventManager().getActiveEventById(mapFlow()))
        return afterWinOnEventMap(result, *flow);
    popups.showLevelCompletePopup(result);
}

void offerMoreMoves(const LevelDef& level) {
    const EventDef* event = eventOf(level);
    const bool roundIsOver =
        event && event->kind().isForTeams() && Singleton::eventManager().hasRoundEnded(*event);
    if (roundIsOver)
        bus().send(FAIL_GAME);
    else
        Singleton::popupFlowManager().showPrefailSlider(level);
}

LossRoute routeOf(const Loss& loss) {
    const EventDef* event = loss.event;
    const EventKind& kind = event ? event->kind() : EventKind::of({});
    const bool relocks = event && event->isPaidWithKeys();
    if (loss.lifeAtStake || (event && (!loss.inMapFlow || kind.isForTeams() || event->eoc)))
        return relocks ? LossRoute::RelockPopup : LossRoute::LevelFailedPopup;
    if (kind.road == EventKind::Trail) return relocks ? LossRoute::RelockPopup : LossRoute::EventMap;
    if (kind.road == EventKind::Run) return LossRoute::LeavePointsFlow;
    return LossRoute::Home;
}

void afterLoss(const LevelDef& level) {
    if (RoundLedger::isTryOut()) return bus().send(EXIT_GAME);
    Singleton::user().incrementLevelFails(RoundRecord::current().mapLevel());
    Singleton::user().setWonLastLevel(false);
    if (Singleton::buildConfig().LEVEL_MAP_DEV_MODE) return bus().send(EXIT_GAME);

    PopupFlowManager& popups = Singleton::popupFlowManager();
    LifeManager& lives = Singleton::lifeManager();
    const EventDef* event = eventOf(level);
    switch (routeOf({lives.userLostALife() || lives.infiniteActive(), !mapFlow().empty(), event})) {
    case LossRoute::LevelFailedPopup:
        if (event && event->eoc) popups.preTransitionEventPopup();
        return popups.showLevelFailPopup(level, event);
    case LossRoute::RelockPopup: return popups.showRelockPopup(level, *event);
    case LossRoute::EventMap: return Singleton::eventManager().mapFlowOf(*event).showMapPopup();
    case LossRoute::LeavePointsFlow: return Singleton::eventManager().mapFlowOf(*event).exitFlow();
    case LossRoute::Home: bus().send(NEXT_LEVEL); return bus().send(BACK_TO_MAP);
    }
}

}  // namespace game::LevelEndRouting
