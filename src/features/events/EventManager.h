// How an event comes and goes
//
// Each time home loads, `init` looks at every configured event. One that is enabled, has begun and suits the
// player becomes *known*; while its time runs and its art is there it is also *active*, and hears of the
// player's levels. It *expires* when `init` or its countdown finds its time over, and then stays known, so
// that it can still pay what it owes. A level of home's map that outlasts its event no longer counts for it.
// One of the event's own map may still be won: the event, or its round, ends only after it and its result. A
// contest does not wait, as the server ends it.
//
// Definitions keep their addresses for the run, also when the server changes the configuration, but not their
// contents: anything that lives longer than a frame keeps an event's id, and no pointer to its goals or
// modules. The player's way through an event is a record of its own (UserEventProgressVO).
//
// EventManager.cpp decides which events run, EventQueries.cpp answers about them and counts their time down,
// EventsFromServer.cpp keeps up with the contests that only the server lists, and EventsRoundALevel.cpp is
// what a level and its popups call.
#pragma once
#include "features/events/EventDLCManager.h"
#include "features/events/EventsConfigVO.h"
#include "services/ServicesManager.h"

#include <set>

namespace rt {
class TextField;
}

namespace game {

struct LevelDef;
class BattleRoyalRoundsFlowManager;
class CollectorFlowManager;
class EocFlowManager;
class MinimapEventLevelFlowManager;
class PointsEventLevelFlowManager;
class TeamVsTeamFlowManager;
class TerritoryEventLevelFlowManager;
class TextFieldTimerUtil;

class EventManager : public IService {
public:
    static constexpr rt::Name NAME = "EventManager";
    static constexpr std::string_view CURRENCY_TYPE_KEY = "key";
    static constexpr double PLUS_TIME = 2000;  // milliseconds between two refreshes from the server
    static constexpr double TIME_LEFT_PERCENT = 0.05;
    using Text = std::string_view;
    enum class Scenes { Load, OnlyQueue };

    void injectDependencies(ServicesManager&) override;

    // ---- as home loads ----
    void init(Scenes = Scenes::Load);
    void loadSkeletons();
    void eventAssetsLoadComplete();
    std::vector<std::string> whatIsOn();  // ids of the events that home would show if it loaded now

    // ---- which events there are ----
    struct Filter {  // a list that is given counts, even an empty one
        bool filterCompleted = false;
        std::optional<std::vector<Text>> filterTypes, ignoreTypes, filterSubTypes, ignoreSubTypes;
    };
    EventList getActiveEvents() const { return getActiveEvents({}); }
    EventList getActiveEvents(const Filter&) const;  // the highest priority first
    EventList getActiveEventsByPriority(const Filter& filter) const { return getActiveEvents(filter); }
    const EventDef* getActiveEvent(Text type, Text subtype = "") const;  // the one that ends last
    const EventDef* getActiveEventById(Text id) const;
    const EventDef* getActiveEventWithSpecialCurrency(Text currency) const;
    const EventDef* getValidActiveEventForLevel(const LevelDef&, int unlockedLevelId) const;
    const EventDef* getWeekendLeague() const;  // active, or at least within its times
    const EventDef* runningStreak() const;
    const EventDef* runningKeyEvent() const;    // the event whose levels open with keys
    const EventDef* runningPot() const;         // of the high rollers' event
    const EventDef* flowEvent() const;          // the event whose own map is being played
    const EventDef* eventBeyondTheMap() const;  // for players who have won every level; a party comes first
    bool isActive(Text id) const { return getActiveEventById(id); }

    const EventDef* getEvent(Text id) const;  // a known one, also expired, or a part of one
    EventList getEvents(Text type) const;
    EventList getEventsWithUnclaimedRewards() const;
    enum class League { LeftOut, Included };
    EventList getEventsWithUnshownEndPopup(League = League::LeftOut) const;
    bool isAResultAwaited() const;  // true while a finished contest's result has not arrived

    const EventDef* getConfiguredEvent(Text id) const;                 // also an event that is not known
    EventDef* editEvent(Text id) { return findConfigured(id).get(); }  // for the contests
    EventList getConfiguredEvents() const;
    enum class Art { Any, Loaded };
    EventList getInTimeEvents(Art = Art::Any) const;
    const EventDef* getInTimeEvent(Text type, Text subtype = "") const;

    bool isEventComplete(const EventDef&) const;
    static bool eventRequiresUpdate(const EventDef&);
    bool eventsWithLowTimeLeft() const;
    bool hasNewEvents() const { return !_newEvents.empty(); }
    void clearNewEvents() { _newEvents.clear(); }
    bool gsChecks() const { return _gsEventsCheck && _gsLeaderboardCheck; }  // the server's lists have come

    // ---- countdowns. One that runs out ends its event, and sends "eventExpired" ----
    void startTimer(rt::TextField&, Text eventId);  // until the field's popup closes
    void endTimer(const rt::TextField&, Text eventId);
    void watch(Text eventId);                       // a countdown that nobody sees
    void endNow(Text eventId);                      // before its time: nothing is left to win
    static bool waitsForItsLevel(const EventDef&);  // a level of its own map was begun in time
    TextFieldTimerUtil* timerUtil(const EventCollectionModule&) const;  // to the end of a daily challenge

    // ---- told by a level. A bool result says whether any event has progressed ----
    std::optional<int> keysForALevel(Text mapFlow);  // none: the level costs a heart
    void setLastLevelWon(const LevelDef&, Text flow, bool won);
    void setLevelIdPlayed(int levelId, Text flow);
    void clearLevelIdPlayed();
    void recall(const std::string& id, const rt::Value& entry);  // brings back a removed event for a late win
    void beginAnew() { _activeEvents.clear(); }                  // home's next load activates them again
    bool onLevelWin(int levelId, Text flow);
    bool onWinGrown(int levelId, Text flow);  // see EventModule
    bool onLevelFail(int levelId, Text flow);

    // ---- what the popups round a level ask ----
    // The layout that an event sets for a popup. None: no event is concerned. Empty: the popup's own.
    std::optional<std::string> layoutFor(Text popupName, int levelId, bool hardLevel) const;
    const EventDef* highlightedEvent() const;                 // the event whose icon the play buttons show
    std::optional<int> weekendLeagueStep(int levelId) const;  // from 1, if a win would count for the league
    bool hasRoundEnded(const EventDef&) const;
    bool isRoundValid(const EventDef&) const;
    void replayLevel(const EventDef&);  // through the event's flow
    bool returnToFlowMap();             // after a lost level; false if no map is being played
    enum class HardNode { PlaceOnce, Move };
    void setHardLevel(const EventDef&, HardNode);
    void loadEOCLevel(const EventDef&, Scenes = Scenes::OnlyQueue, const LevelDef* won = nullptr);
    void syncSocialData();

    // ---- flows: one for each event, made when it is first asked for ----
    MinimapEventLevelFlowManager& mapFlowOf(const EventDef&);  // one of the next three, by the event's kind
    MinimapEventLevelFlowManager& minimapEventLevelFlowManager(const EventDef&);
    PointsEventLevelFlowManager& pointsEventLevelFlowManager(const EventDef&);
    TerritoryEventLevelFlowManager& territoryEventLevelFlowManager(const EventDef&);
    EocFlowManager& eocEventLevelFlowManager(const EventDef&);
    CollectorFlowManager& collectorFlowManager(const EventDef&);
    BattleRoyalRoundsFlowManager& battleRoyalFlowManager(const EventDef&);
    TeamVsTeamFlowManager& teamVsTeamFlowManager(const EventDef&);
    const LoginEventManager& loginEventManager() const { return _loginEventManager; }

    // ---- for developers ----
    EventList getDebugEventsList() const;
    void setDebugActiveEvent(Text id, const rt::Value& eventData);  // {enabled, expired, startTime, endTime}
    void wipeAllEventProgress();
    void deactivateEvents();
    const EventDef& activate(EventDef);  // skips all checks; without an end it runs for a day
    void activate(std::string id) { activate(EventDef{.id = std::move(id)}); }

private:
    using Event = std::shared_ptr<EventDef>;
    using Flows = std::map<std::string, rt::Ref<rt::Object>>;
    struct Countdown {
        std::vector<rt::Weak<rt::TextField>> timers;
    };
    struct ServerList;

    Event findKnown(Text id) const;
    Event findConfigured(Text id) const;
    void readConfiguration();
    void adopt(const EventsConfigVO& fresh);
    void cacheGroups();
    void checkEventValidity(const Event&, Scenes);
    bool checkBasicConditions(const Event&, double time);
    bool hasItsGroup(EventDef&);
    void askForMissingGroups();
    void followTheClock();
    void forgetWhatIsOff();
    void expireEventLogic(EventDef&);
    void initEvent(const Event&, Scenes);
    void addEventQuests(EventDef&);
    void beginQuestPeriod(EventDef&, EventCollectionModule&);
    void activateEvent(const Event&, Scenes);
    void enlist(const Event&);
    void checkDLCAssetsToLoad(const EventDef& event) {
        _eventDLCManager.checkDLCAssetsToLoad(event, _dlcAssetsToLoad);
    }
    bool isKnown(const Event& event) const { return std::ranges::count(_events, event) > 0; }
    template <class Flow> static Flow& flowOf(Flows&, const EventDef&);

    void onAppActivate();
    void onTimer();
    void onTimeUp(const std::string& eventId);

    void listenToServer();
    void onRefreshGS();
    void getGSEvents();
    void onServerList(const ServerList&, const rt::Value& response);
    static void doGSAction(const EventDef&);

    EventsConfigVO _config;
    std::array<Config<void>, 3> _documents;  // the documents from which `_config` was read
    std::vector<Event> _events, _activeEvents;
    std::vector<std::string> _newEvents;
    EventDLCManager _eventDLCManager;
    EventDLCManager::Queue _dlcAssetsToLoad;
    LoginEventManager _loginEventManager;
    Flows _minimapFlowManagers, _pointsFlowManagers, _territoryFlowManagers, _eocFlowManagers;
    Flows _collectorFlowManagers, _battleRoyalFlowManagers, _teamVsTeamFlowManagers;
    std::map<std::string, rt::Ref<TextFieldTimerUtil>> _questPeriods;

    std::map<std::string, Countdown, std::less<>> _eventTimerDict;
    rt::Handle _timer;
    std::set<std::string> _expiredEvents;

    double _lastSaveTime = 0, _latestTime = 0;
    bool _gsEventsCheck = false, _gsLeaderboardCheck = false;
};

}  // namespace game
