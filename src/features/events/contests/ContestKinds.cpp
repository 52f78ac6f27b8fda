// The kinds of event in which players are ranked against each other, and which popups they open.
#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/contests/TeamVsTeamFlowManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/events/popups/EventHelpPopup.h"
#include "features/level/MatchStarter.h"
#include "features/level/popups/before/Pregame.h"
#include "features/quests/Quest.h"
#include "features/rewards/FirstTryWinManager.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace EventTypes;
using Progress = UserEventProgressVO;

PopupContext about(const EventDef& event) {
    return {.eventId = event.id};
}

// Opens the standings. At home, a player who has not seen the contest's explanation gets that instead.
void showStandings(const EventDef& event) {
    if (Pregame::isOnLevelScreen())
        NamedPopups::queue("CollectionEventCompletedPopup", {.eventId = event.id, .subject = "ignoreExit"});
    else if (!event.progress().hasShown(Progress::EXPLAINED) &&
             NamedPopups::queue("EventIntroPopup", about(event)))
        return;
    if (const std::string own = event.getClass("leaderboard"); !own.empty())
        NamedPopups::queue(own, about(event));
}

// ---- a collection ----

void explainCollection(const EventDef& event) {
    const int levelId = Singleton::user().unlockedLevelId();
    MatchStarter::standBefore(levelId);
    const EventDef* beyond =
        Singleton::user().isUserAtEOC() ? Singleton::eventManager().eventBeyondTheMap() : nullptr;
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(levelId);
    rt::Ref<BaseUIBuilderPopup> play;
    if (beyond)
        play = makePopupNamed(beyond->kind().home, about(*beyond));
    else if (level)
        play = Pregame::makePopup(Singleton::firstTryWinManager().enabledOnLevel(levelId)
                                      ? "PregameRevampPopup"
                                      : "RegularPlayLevelPopup",
                                  *level, {});
    rt::make<EventHelpPopup>(event, EventHelpPopup::Options{.introPopup = play})->insertFirstInQueue();
}

void showCollected(const EventDef& event, bool) {
    const Progress progress = event.progress();
    if (!event.fakePvp || !Singleton::user().wonLastLevel() || progress.pvpScore == progress.previousPvpScore)
        return;
    if (event.hasBoostEnded() && event.getQuest()->isBoostActive())
        NamedPopups::queue("CollectionPurchaseBoostPopup", about(event));
    showStandings(event);
}

const EventKinds::Entry COLLECTIONS{EVENT_TYPE_COLLECTION,
                                    {.introduce = explainCollection,
                                     .showNews = showCollected,
                                     .endsWithAPopup = true,
                                     .opensByLink = true,
                                     .score = &Progress::pvpScore}};

// ---- a versus event, and the league, whose own flow shows its news ----

void showScore(const EventDef& event, bool) {
    const Progress progress = event.progress();
    if (!event.isWeekendLeague() && Singleton::user().wonLastLevel() &&
        progress.collectionScore != progress.previousCollectionScore)
        showStandings(event);
}

const EventKinds::Entry VERSUS{
    EVENT_TYPE_PLAYER_VS_PLAYER,
    {.showNews = showScore, .endsWithAPopup = true, .score = &Progress::collectionScore}};

// ---- the high rollers' event ----

void showPot(const EventDef& event, bool) {
    if (event.pointCollector) NamedPopups::queue(event.kind().home, about(event));
}

const EventKinds::Entry TABLES{EVENT_TYPE_HIGH_ROLLERS,
                               {.stake = EventKind::Pot,
                                .home = "HighRollersIntroPopup",
                                .offlineNotice = "event_leaderboard_offline",
                                .showNews = showPot,
                                .endsWithAPopup = true,
                                .opensByLink = true,
                                .score = &Progress::count}};

// ---- teams ----

void playForTheTeam(const EventDef& event) {
    EventManager& events = Singleton::eventManager();
    if (EventPopup::tellIfOffline("event_generic_goonline", "connect_button_label")) return;
    const auto& rounds = event.roundsModule;
    if (!events.isRoundValid(event)) {
        if (!events.teamVsTeamFlowManager(event).timesUpShown)
            NamedPopups::queueOnce("EventTeamTimesUpPopup", about(event));
    } else if ((rounds && EventClock::now() < rounds->getRoundBufferEndTime(rounds->currentRound())) ||
               !event.progress().teamPicked) {
        NamedPopups::queueOnce("EventTeamRoundStartPopup", about(event));
    } else {
        events.mapFlowOf(event).showMapPopup();
    }
}

const EventKinds::Entry TEAMS{
    EVENT_TYPE_TEAM_VS_TEAM,
    {.road = EventKind::TeamTrail,
     .open = playForTheTeam,
     .introduce = [](const EventDef& event) { NamedPopups::display("EventIntroPopup", about(event)); },
     .endsWithAPopup = true,
     .isInPregame = false,
     .opensByLink = true,
     .score = &Progress::tvtScore}};

}  // namespace
}  // namespace game
