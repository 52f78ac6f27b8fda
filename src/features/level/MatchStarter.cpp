#include "features/level/MatchStarter.h"

#include "data/Log.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/maps/EventMapPopup.h"
#include "features/level/popups/before/FirstTryWinFTUE.h"
#include "features/level/popups/before/Pregame.h"
#include "features/level/popups/events/EventParts.h"
#include "features/navigation/RootScreen.h"
#include "features/navigation/UIManager.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/story/popups/StoryPopup.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/LoggingManager.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"
#include "ui/boardview/animation/AnimationManager.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr rt::Logger LOG = rt::getLogger("MatchStarter");
constexpr std::string_view PREGAME = "pregame";

const EventDef* flowEvent() {
    return Singleton::eventManager().getActiveEventById(Singleton::sessionFlags().minimapCurrentFlow);
}

bool mayStart(const RequestStartGameDef& request) {
    const SessionFlagsVO& session = Singleton::sessionFlags();
    const EventDef* event = Singleton::eventManager().getEvent(request.eventId);
    return Singleton::lifeManager().numLife() > 0 || session.levelFastTest ||
           (event && event->isPaidWithKeys() && !session.minimapCurrentFlow.empty());
}

// Null if the level is missing; a popup has then told the player.
const LevelDef* currentLevel() {
    const int id = Singleton::user().currentLevelId();
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(id);
    if (level) return level;
    LOG.error("Level %d is not among the loaded levels", id);
    Singleton::popupFlowManager().showLevelUnavailablePopup();
    return nullptr;
}

std::string chosen(std::string popup, const std::string& reason) {
    Singleton::loggingManager().logMessage(PREGAME, reason);
    return popup;
}

std::string describe(const EventDef& event) {
    return "\neventType: " + event.type + "\neventId: " + event.id;
}

}  // namespace

MatchStarter& Singleton::matchStarter() {
    return service<MatchStarter>();
}

void MatchStarter::init() {
    Singleton::service<FirstTryWinFTUE>();  // created here, so that it receives "checkFTUEPopup"
    on(bus(), REQUEST_START_GAME,
       [this](const RequestStartGameDef& request) { onRequestStartGame(request); });
    on(bus(), START_GAME, [this](const StartGameDef& start) { onStartGame(start); });
    on(bus(), REPLAY_GAME, [this](const ReplayGameDef& replay) { onReplayLevel(replay); });
}

void MatchStarter::standBefore(int level) {
    if (flowEvent()) FLPopUpManager::closeAllPopUps();
    UserUtil::standBefore(level);
}

void MatchStarter::onRequestStartGame(const RequestStartGameDef& request) {
    Singleton::loggingManager().logInKibana("requestStart");
    // Another try makes the lost level the current one again. If the request names an event, that event has
    // already set the current level.
    const bool isAnotherTry = request.replay && request.eventId.empty() && Pregame::isOnLevelScreen();
    if (isAnotherTry && EventParts::hasOutlastedItsEvent()) return bus().send(EXIT_GAME);
    if (isAnotherTry) RoundRecord::current().standBeforeItAgain();
    if (!mayStart(request)) return bus().send(OUT_OF_LIFE);  // its popup offers hearts, or leads home

    const CRMManager& campaigns = Singleton::crmManager();
    if (campaigns.hasPopup() && !campaigns.hasMapBadge())
        once(bus(), CLOSE_CRM_POPUP, [this, request] { openPregamePopup(request); });
    else if (Singleton::sessionFlags().aiMode)
        bus().send(START_GAME, {.replay = request.replay});
    else
        openPregamePopup(request);
}

void MatchStarter::openPregamePopup(const RequestStartGameDef& request) {
    bus().send(CHECK_FTUE_POPUP);
    Singleton::loggingManager().logInKibana("requestStart");
    bus().send(START_PREGAME_POPUP);

    const LevelDef* level = currentLevel();
    if (!level) return request.cancelCallback ? request.cancelCallback() : void();
    const EventDef* named = Singleton::eventManager().getEvent(request.eventId);
    Singleton::popupFlowManager().queuePregamePopup(
        choosePregamePopup(*level, named ? named : getActiveEvent()), *level, request);
}

const EventDef* MatchStarter::getActiveEvent() {
    if (const EventDef* flow = flowEvent()) return flow;
    for (const EventDef& event : Singleton::eventManager().getActiveEvents())
        if (event.kind().stake != EventKind::Nothing) return &event;
    return Singleton::eventManager().runningKeyEvent();
}

std::string MatchStarter::choosePregamePopup(const LevelDef& level, const EventDef* event) {
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    const bool starsGoByAttempt = firstTry.enabled() && firstTry.enabledOnLevel(level.numericId);
    if (!event && starsGoByAttempt) return "PregameRevampPopup";
    if (!event) return chosen("RegularPlayLevelPopup", "Pregame Regular: " + std::to_string(level.numericId));

    if (const EventDef* flow = flowEvent(); flow && flow->kind().road != EventKind::Run)
        return chosen(flow->tvt ? "TeamVsTeamPlayLevelPopup" : "MiniMapEventPlayLevelPopup",
                      "Pregame MiniMap Event: " + describe(*flow));
    if (starsGoByAttempt && firstTry.isValidFlow(level))
        return chosen("PregameRevampPopup", "Pregame Event Zadoza: " + describe(*event));
    if (const std::string own = event->getClass("prelevel"); !own.empty())
        return chosen(own, "Pregame Event: " + describe(*event) + "\npreGameClass: " + own);
    return chosen("RegularPlayLevelPopup", "Pregame Event Regular: " + describe(*event));
}

void MatchStarter::onStartGame(const StartGameDef& start) {
    EventMapPopup::makeWayForALevel();
    if (const LevelDef* level = start.levelDef ? &*start.levelDef : currentLevel())
        Singleton::uiManager().rootScreen()->startGame(*level, start.replay);
}

void MatchStarter::onReplayLevel(const ReplayGameDef& replay) {
    Singleton::animationManager().reset();
    bus().send(START_GAME_MUSIC);
    bus().send(
        REQUEST_START_GAME,
        {.replay = true, .playCallback = replay.playCallback, .cancelCallback = replay.cancelCallback});
}

void DisplayPreGamePopupUI::displayPopup(std::function<void()> cancelCallback) {
    MatchStarter::standBefore(_levelId);
    if (!checkEoCActive())
        return bus().send(REQUEST_START_GAME, {.cancelCallback = std::move(cancelCallback)});
    const EventDef& beyond = *Singleton::eventManager().eventBeyondTheMap();
    NamedPopups::queueOnce(beyond.kind().home, {.eventId = beyond.id});
}

bool DisplayPreGamePopupUI::checkEoCActive() {
    const EventDef* beyond = Singleton::eventManager().eventBeyondTheMap();
    _eocType = beyond ? beyond->type : EventTypes::EVENT_TYPE_DIZZY_OFF;
    return _eocActive = beyond && Singleton::user().isUserOnLastLevel();
}

void StoryPopup::askForTheNextLevel() {
    DisplayPreGamePopupUI(Singleton::user().unlockedLevelId()).displayPopup();
}

}  // namespace game
