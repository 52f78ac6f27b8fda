// How an event starts and ends
//
// Each time home loads, `init` checks every configured event. If it is enabled, has begun and suits the
// player, it becomes *known*. While its time runs and its art is loaded it is also *active*, and is notified
// of the player's levels. It *expires* when `init` or its countdown finds that its time is over, but stays
// known, so that it can still pay its prizes. If its time runs out during a level of the main map, that level
// does not count for it. A level on the event's own map still counts: the event, or its round, only ends
// after that level and its result. Of the contests, only the Tug of War waits; the server ends the others.
//
// An EventDef keeps its address while the game runs, even if the server changes the configuration, but its
// contents change. So objects that live longer than a frame store an event's id, and no pointers to its goals
// or modules. The player's progress in an event is a separate record (UserEventProgressVO).
//
// EventManager.cpp decides which events run, EventQueries.cpp has the queries and the countdowns,
// EventsFromServer.cpp handles the contests that only the server lists, and EventsRoundALevel.cpp has the
// functions for a level and its popups.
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
    static constexpr double PLUS_TIME = 2000;  // the least time between two refreshes from the server, in ms
    static constexpr double TIME_LEFT_PERCENT = 0.05;
    using Text = std::string_view;
    enum class Scenes { Load, OnlyQueue };

    void injectDependencies(ServicesManager&) override;

    // ---- as home loads ----
    void init(Scenes = Scenes::Load);
    void loadSkeletons();
    void eventAssetsLoadComplete();
    std::vector<std::string> whatIsOn();  // event ids for home; "before <id>" while players can register

    // ---- which events there are ----
    struct Filter {  // an absent list is ignored; an empty `filterTypes` lets no event pass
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
    const EventDef* getWeekendLeague() const;  // active, or at least between its start and end
    const EventDef* runningStreak() const;
    const EventDef* runningKeyEvent() const;    // the event whose levels cost keys
    const EventDef* runningPot() const;         // the event with a pot that the player can lose
    const EventDef* flowEvent() const;          // the event whose own map is being played
    const EventDef* eventBeyondTheMap() const;  // for players who have won every level
    bool isActive(Text id) const { return getActiveEventById(id); }

    const EventDef* getEvent(Text id) const;  // a known event or one of its parts, even if expired
    EventList getEvents(Text type) const;
    EventList getEventsWithUnclaimedRewards() const;
    enum class League { LeftOut, Included };
    EventList getEventsWithUnshownEndPopup(League = League::LeftOut) const;
    bool isAResultAwaited() const;  // true while a finished contest's result has not arrived

    const EventDef* getConfiguredEvent(Text id) const;                 // even if it is not known
    EventDef* editEvent(Text id) { return findConfigured(id).get(); }  // to store a contest's results
    EventList getConfiguredEvents() const;
    enum class Art { Any, Loaded };
    EventList getInTimeEvents(Art = Art::Any) const;
    const EventDef* getInTimeEvent(Text type, Text subtype = "") const;

    bool isEventComplete(const EventDef&) const;
    static bool eventRequiresUpdate(const EventDef&);
    bool eventsWithLowTimeLeft() const;
    bool hasNewEvents() const { return !_newEvents.empty(); }
    void clearNewEvents() { _newEvents.clear(); }
    // True if the server's lists have arrived.
    bool gsChecks() const { return _gsEventsCheck && _gsLeaderboardCheck; }

    // ---- countdowns. At 0 the event ends, and "eventExpired" is sent ----
    void startTimer(rt::TextField&, Text eventId);  // stops when the field's popup closes
    void endTimer(const rt::TextField&, Text eventId);
    void watch(Text eventId);                       // a countdown that is not shown
    void endNow(Text eventId);                      // ends the event within a second, before its time
    static bool waitsForItsLevel(const EventDef&);  // true during a level of the event's own map
    TextFieldTimerUtil* timerUtil(const EventCollectionModule&) const;  // the countdown of a daily challenge

    // ---- called during a level. A returned bool says whether any event has progressed ----
    std::optional<int> keysForALevel(Text mapFlow);  // no value: the level costs a heart
    void setLastLevelWon(const LevelDef&, Text flow, bool won);
    void setLevelIdPlayed(int levelId, Text flow);
    void clearLevelIdPlayed();
    void recall(const std::string& id, const rt::Value& entry);  // brings back a removed event; see OwedWin.h
    void beginAnew() { _activeEvents.clear(); }  // the events become active again when home next loads
    bool onLevelWin(int levelId, Text flow);
    bool onWinGrown(int levelId, Text flow);  // see EventModule
    bool onLevelFail(int levelId, Text flow);

    // ---- for the popups around a level ----
    // The layout that an event sets for a popup. No value: no event sets one; empty: the popup's own layout.
    std::optional<std::string> layoutFor(Text popupName, int levelId, bool hardLevel) const;
    const EventDef* highlightedEvent() const;                 // the event whose icon the play buttons show
    std::optional<int> weekendLeagueStep(int levelId) const;  // the next win's number in the league's streak
    bool hasRoundEnded(const EventDef&) const;
    bool isRoundValid(const EventDef&) const;
    void replayLevel(const EventDef&);
    bool returnToFlowMap();  // after a lost level; false if there is no map to open
    enum class HardNode { PlaceOnce, Move };
    void setHardLevel(const EventDef&, HardNode);
    void loadEOCLevel(const EventDef&, Scenes = Scenes::OnlyQueue, const LevelDef* won = nullptr);
    void syncSocialData();

    // ---- flows: one for each event, created on demand ----
    // Returns one of the next three, depending on the event's kind.
    MinimapEventLevelFlowManager& mapFlowOf(const EventDef&);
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
    const EventDef& activate(EventDef);  // skips all checks; an event without an end runs for a day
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
