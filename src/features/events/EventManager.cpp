#include "features/events/EventManager.h"

#include "data/StringUtil.h"
#include "features/events/DebugEventsLoader.h"
#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/BattleRoyalRoundsFlowManager.h"
#include "features/events/contests/CollectorFlowManager.h"
#include "features/events/contests/Contests.h"
#include "features/events/contests/TeamVsTeamFlowManager.h"
#include "features/events/endless/EocFlowManager.h"
#include "features/events/endless/LevelPoolManager.h"
#include "features/events/maps/PointsEventLevelFlowManager.h"
#include "features/events/maps/territory/TerritoryEventLevelFlowManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/social/data/SocialDataManager.h"
#include "runtime/Runtime.h"
#include "services/GameConfig.h"
#include "services/ScreenID.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/config/ConfigsNames.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/gs/GS.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/LevelLoaderHelper.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

using Progress = UserEventProgressVO;

using Events = std::vector<std::shared_ptr<EventDef>>;

Events allOf(Events known, const EventsById& configured) {
    for (const auto& [id, event] : configured)
        if (std::ranges::count(known, event) == 0) known.push_back(event);
    return known;
}

bool hasItsArt(const EventDef& event) {
    const auto isLoaded = [](const std::string& name) { return Singleton::assetManager().hasTexture(name); };
    return event.assetsToCheck.empty() ? isLoaded(event.noticeImageLg)
                                       : std::ranges::all_of(event.assetsToCheck, isLoaded);
}

// False while players can still register for the event.
bool isOpen(const EventDef& event) {
    return !event.preEvent || EventClock::now() >= event.preEvent->endTime;
}

void initializeProgress(const EventDef& event) {
    event.progress().save();
    for (const EventDef& part : event.subEvents()) initializeProgress(part);
}

// Gives the rivals points for one period at most, however long the player was away.
void letRivalsCatchUp(const EventFakePvpDef& rivals, Progress& progress) {
    const double now = EventClock::now(), last = progress.pvpUpdatedFakeUsers;
    if (last >= 0 && !((now - last) / rivals.fakeScoreTime > 1)) return;
    progress.pvpUpdatedFakeUsers = now;
    if (last < 0) return;
    rt::Random& random = rt::runtime().random();
    for (rt::Value& rival : progress.pvpFakeUsers) {
        if (random.uniform() <= rivals.percentageToFake) continue;
        const int range = std::max(rivals.maxFakeTimeScore - rivals.minFakeTimeScore + 1, 1);
        rival.set("currentVal",
                  rival["currentVal"].toDouble() + rivals.minFakeTimeScore + random.below(range));
    }
}

void initRivals(const EventDef& event) {
    Progress::edit(event.id, [&event](Progress& progress) {
        if (event.fakePvp->addFakeTimeScores) letRivalsCatchUp(*event.fakePvp, progress);
        if (progress.pvpScore == 0) progress.pvpScore = 1;
    });
    Singleton::gs().update();
    Contests::instance().initPVP(event);
}

// True once the final prize is claimed and shown, even if the server has not been told yet.
bool wasShown(const EventDef& contest) {
    const std::string claim = EventRewardManager::finalClaimOf(contest.id);
    return contest.standings() && Singleton::rewardGeneralSystem().isClaimed(claim) &&
           UnseenPrizes::goodsOf(claim).empty();
}

// A trail whose levels cost keys ends with its last gate.
bool areAllGatesOpen(const EventDef& event) {
    return event.minimap && event.minimap->currency == EventManager::CURRENCY_TYPE_KEY &&
           event.progress().claimedGoals.size() == event.minimap->goals.size();
}

// False if something else than the time has ended the event.
bool hadRunOut(const EventDef& event) {
    return event.expired && event.endTime <= EventClock::now() && !areAllGatesOpen(event);
}

void resume(EventDef& event) {
    event.expired = false;
    EventRewardManager::takeBackEnding(event);
}

void registerQuest(const std::string& id, const rt::Value& row) {
    if (!row.isObject()) return;
    Singleton::questManager().removeEventQuest(id);
    Singleton::questManager().addEventQuest(id, QuestVO::from(rt::Value(row).set("id", id)));
}

bool isOff(const EventDef& event) {
    return !event.enabled || event.startTime > EventClock::now();
}

// Home reads a changed configuration once all popups are closed. An event's end cannot wait for that, because
// one of these popups may sell what only that event makes use of. If the event is switched off, they only
// close, and home then drops it.
void endWhatTheServerHasEnded(EventManager& events) {
    EventsConfigVO fresh;
    fresh.fromJSONObject(*BootstrapConfig::getConfig<rt::Value>(ConfigsNames::EVENTS_CONFIG));
    for (const auto& [id, event] : fresh.events) {
        if (!events.isActive(id)) continue;
        if (isOff(*event))
            bus().send(NotificationType::EVENT_EXPIRED, {id});
        else if (event->endTime <= EventClock::now())
            events.endNow(id);
    }
}

}  // namespace

EventManager& Singleton::eventManager() {
    return service<EventManager>();
}

void EventManager::injectDependencies(ServicesManager& services) {
    services.getService<DebugEventsLoader>();  // created here, to read what the last run has saved
    using namespace NotificationType;
    on(bus(), ACTIVATE, [this] {
        onAppActivate();
        onTimer();  // ends events whose time has run out in the background
    });
    on(bus(), SERVER_TIME_UPDATED, [this] { onAppActivate(); });
    on(bus(), NETWORK_STATUS_CHANGED, [this] { onAppActivate(); });
    on(bus(), DEACTIVATE, [this] { _timer.cancel(); });
    on(bus(), GS_CONFIG_CHANGE, [this] {
        if (ScreenID::active() == ScreenID::MAIN_MAP_SCREEN) endWhatTheServerHasEnded(*this);
    });
    every(30, [this] { askForMissingGroups(); });
    listenToServer();
}

// ---- the configuration ----

void EventManager::readConfiguration() {
    const auto base = BootstrapConfig::getConfig<rt::Value>(ConfigsNames::EVENTS_CONFIG);
    const decltype(_documents) documents{base, EventsConfigLiveVO::get(), EventsDefaultConfigVO::get()};
    if (std::exchange(_documents, documents) == documents) return;
    EventsConfigVO fresh;
    fresh.fromJSONObject(*base);
    adopt(fresh);
}

// A known event is dropped if it is now disabled, or if its start has moved into the future. An event that is
// merely missing in the new configuration runs until its end.
void EventManager::adopt(const EventsConfigVO& fresh) {
    const EventsById earlier = std::exchange(_config.events, {});
    _config.ab = fresh.ab;
    for (const auto& [id, event] : fresh.events) {
        const auto known = std::ranges::find(_events, id, &EventDef::id);
        const Event same = known != _events.end() ? *known : earlier.get(id);
        const bool isProlonged = same && hadRunOut(*same) && EventClock::now() < event->endTime;
        if (same) same->replaceBy(std::move(*event));
        if (isProlonged) resume(*same);
        _config.events[id] = same ? same : event;
    }
    const rt::Value listed = Singleton::localPersist().localData().localGetEventsResponse["events"];
    for (const auto& [id, event] : earlier)  // contests are removed only by the server's lists
        if (!_config.events.contains(id) && (event->versus() || event->leaderboard || listed.has(id)))
            _config.events[id] = event;

    forgetWhatIsOff();
    for (const Event& event : _events)
        if (event->composite) event->composite->searchForEvents(*event, _config.events);
    for (const Event& event : _activeEvents) addEventQuests(*event);
}

void EventManager::forgetWhatIsOff() {
    for (auto* events : {&_events, &_activeEvents})
        std::erase_if(*events, [](const Event& event) { return isOff(*event); });
}

void EventManager::recall(const std::string& id, const rt::Value& entry) {
    // An uncounted win (see OwedWin.h) may also count for contests that only the server lists. Usually
    // onRefreshGS() reads these lists, but it does nothing until that win is counted.
    if (!_gsEventsCheck) getGSEvents();
    readConfiguration();
    if (!entry.isObject() || getConfiguredEvent(id)) return;
    EventsConfigVO past;
    past.fromJSONObject(rt::Value::object().set({"events", id}, entry));
    if (const Event event = past.events.get(id)) _config.events[id] = event;
}

// Saves the standings, which are shown after a restart until the server responds.
void EventManager::cacheGroups() {
    rt::Value groups, topUsers;
    for (const auto& [id, event] : _config.events) {
        if (const EventPvpModule* versus = event->versus(); versus && versus->user)
            groups.set(id, versus->toLocalCopy().set("eventId", id));
        if (event->leaderboard && event->leaderboard->knowsThePlayer())
            topUsers.set(id, event->leaderboard->getJSONGroupData(id));
    }
    if (groups.empty() && topUsers.empty()) return;
    Singleton::localPersist().edit([&](LocalData& data) {
        if (!groups.empty()) data.localGetGroupResponses = groups;
        if (!topUsers.empty()) data.localFetchTopUsersResponse = topUsers;
    });
}

// ---- which events run ----

void EventManager::init(Scenes scenes) {
    followTheClock();
    readConfiguration();
    cacheGroups();
    for (const Event& event : allOf(_events, _config.events)) checkEventValidity(event, scenes);
    Singleton::eventRewardManager().settleAll();
    _eventDLCManager.loadDLCAssets(_dlcAssetsToLoad);
}

// If the device's clock was set back, resumes events that had expired too early, and drops events that have
// not begun yet. Also searches `_events`, because `_config` lacks the contests that are already paid.
void EventManager::followTheClock() {
    const auto now = double(rt::now());
    const double before = std::exchange(_latestTime, now);
    if (now >= before) return;
    for (const Event& event : allOf(_events, _config.events)) {
        if (!event->expired || now >= event->endTime || event->endTime > before) continue;
        resume(*event);
    }
    forgetWhatIsOff();
}

// Leaves out contests whose group has not arrived yet.
std::vector<std::string> EventManager::whatIsOn() {
    readConfiguration();
    followTheClock();
    std::vector<std::string> ids;
    for (const EventDef& event : getInTimeEvents()) {
        if (!isOpen(event))
            ids.push_back("before " + event.id);
        else if (!event.versus() || event.versus()->user)
            ids.push_back(event.id);
    }
    return ids;
}

// A contest may begin while the game is open. Its group is then requested here.
void EventManager::askForMissingGroups() {
    for (const EventDef& event : getInTimeEvents())
        if (isOpen(event) && event.versus() && !event.versus()->user)
            checkBasicConditions(findConfigured(event.id), EventClock::now());
}

void EventManager::loadSkeletons() {
    for (const EventDef& event : getActiveEvents()) {
        SkeletonAnimationManager::Names names;
        for (const std::string& armature : event.armaturePackage) names.push_back(rt::Name::of(armature));
        if (!names.empty()) Singleton::skeletonAnimationManager().queueSkeletons(names);
    }
}

void EventManager::eventAssetsLoadComplete() {
    for (const auto& [id, entry] : std::exchange(_dlcAssetsToLoad, {}))
        if (const Event event = _config.events.get(id); event && entry.isQueued())
            checkEventValidity(event, Scenes::Load);
    _dlcAssetsToLoad.clear();
}

void EventManager::checkEventValidity(const Event& event, Scenes scenes) {
    const double now = EventClock::now();
    if (!checkBasicConditions(event, now)) return;
    if (!isKnown(event)) _events.push_back(event);
    if (now >= event->endTime || std::ranges::count(_activeEvents, event) > 0) return;
    hasItsArt(*event) ? initEvent(event, scenes) : checkDLCAssetsToLoad(*event);
}

bool EventManager::checkBasicConditions(const Event& event, double time) {
    if (!event->enabled || event->startTime > time) return false;
    const Progress progress = event->progress();
    if (areAllGatesOpen(*event)) event->endTime = 1;
    if (event->expired) return false;
    if (event->endTime < time && event->expirable) {
        if (!isKnown(event)) _events.push_back(event);
        expireEventLogic(*event);
        return false;
    }
    if (event->composite) {
        event->composite->searchForEvents(*event, _config.events);
        if (!event->composite->allEventsFounded()) return false;
    }
    if (event->eoc && !Singleton::user().isUserAtEOC() && progress.currentProgress == 0) return false;
    if (isKnown(event) && !event->forComposite) return true;

    const int level = Singleton::user().unlockedLevelId();
    if (level < event->minLevel && BootstrapConfig::getFeaturesConfig()->eventRebalance["enabled"].toBool())
        checkDLCAssetsToLoad(*event);
    if (level < event->minLevel || (event->maxLevel > 0 && level > event->maxLevel)) return false;
    if (event->preEvent) {
        if (!event->preEvent->inited) checkDLCAssetsToLoad(*event);
        event->preEvent->init();
        if (time < event->preEvent->endTime || !progress.registered) return false;
    }
    return hasItsGroup(*event) && !event->forComposite;
}

// If a contest has no group yet, requests it; the contest then starts when home loads next. A leaderboard
// needs no group.
bool EventManager::hasItsGroup(EventDef& event) {
    if ((event.tvt && !event.tvt->user) || (event.pvp && !event.pvp->user)) {
        Contests::instance().getGroup(event);
        return false;
    }
    if (event.leaderboard && !event.leaderboard->user) {
        event.leaderboard->setUserDummy();
        Contests::instance().fetchTopUsers(event);
    }
    return true;
}

void EventManager::expireEventLogic(EventDef& event) {
    event.expired = true;
    event.bankPot();
    if (event.territory || (event.minimap && !event.tvt)) event.settleMap();
    if (event.winstreak)  // a goal reached by the last win may not be paid yet
        Singleton::eventRewardManager().settle(event);
    Progress progress = event.progress();
    if (event.winstreak && !progress.completed && progress.eventShowed) {
        event.winstreak->updateLootPoolIndex(int(progress.claimedGoals.size()));
        progress.completed = true;
        progress.save();
    }

    if (event.tookPart() && !progress.shownCompleted) {
        checkDLCAssetsToLoad(event);
        if (event.leaderboard) Contests::instance().getRewards(event);
        if (event.versus()) Contests::instance().calculateRewards(event);
        if (event.fakePvp) Contests::instance().calculateFinalRewards(event);
    }
    if (wasShown(event)) Contests::instance().ackReward(event);  // the server may not have been told yet
    if (event.isWeekendLeague()) battleRoyalFlowManager(event);  // creates the flow that reports the result
    Singleton::eventRewardManager().settle(event);

    if (!event.composite) return;
    event.composite->searchForEvents(event, _config.events);
    if (!event.composite->allEventsFounded()) return;
    for (const Event& part : std::vector(event.composite->events))
        if (part->expirable) expireEventLogic(*part);
}

void EventManager::initEvent(const Event& event, Scenes scenes) {
    if (event->isInCooldown(EventClock::now())) return;
    EventRewardManager::takeBackEnding(*event);
    if (!event->progress().newEvent) {
        _newEvents.push_back(event->id);
        Singleton::trackingManager().eventStarted(*event);
        Progress::edit(event->id, [](Progress& progress) { progress.newEvent = true; });
    }
    setHardLevel(*event, HardNode::PlaceOnce);
    addEventQuests(*event);
    if (event->fakePvp) initRivals(*event);
    BootstrapConfig::getLevelDictionary().loadLevelFilesToLevelDict(event->levelFiles);
    if (event->territory) event->territory->init(*event);
    initializeProgress(*event);
    activateEvent(event, scenes);
    event->checkForHardClose();
}

void EventManager::activateEvent(const Event& event, Scenes scenes) {
    enlist(event);
    if (event->isWeekendLeague()) battleRoyalFlowManager(*event);
    if (event->kind().isForTeams()) teamVsTeamFlowManager(*event);
    loadEOCLevel(*event, scenes);
    Progress::edit(event->id, [](Progress& progress) { progress.eventShowed = true; });
}

void EventManager::enlist(const Event& event) {
    _activeEvents.push_back(event);
    std::ranges::stable_sort(_activeEvents, std::greater(), &EventDef::priority);
}

// ---- what an event needs when it starts ----

void EventManager::addEventQuests(EventDef& event) {
    if (event.composite)
        for (const Event& part : event.composite->events) addEventQuests(*part);
    if (event.fakePvp) return registerQuest(event.id, event.getQuestObject());
    if (event.collection) beginQuestPeriod(event, *event.collection);
    if (event.secondaryCollection) beginQuestPeriod(event, *event.secondaryCollection);
}

void EventManager::beginQuestPeriod(EventDef& event, EventCollectionModule& module) {
    const bool takesTurns = event.isRepeatable && !module.quests.empty();
    if (takesTurns) module.generateRandomQuest(event);
    registerQuest(module.specialEventId, module.questObject);
    if (!takesTurns || !(module.questResetTime > 0)) return;

    const auto justAfter = rt::Milliseconds(module.questEndTime()) + 1;  // a period includes its last moment
    rt::Ref<TextFieldTimerUtil>& countdown = _questPeriods[module.specialEventId];
    if (countdown) return countdown->setEndTime(justAfter);
    countdown = rt::make<TextFieldTimerUtil>(justAfter);
    on(*countdown, TextFieldTimerUtil::TIMER_COMPLETE, [this, id = event.id] {
        const auto known = std::ranges::find(_events, id, &EventDef::id);  // it may no longer be configured
        const Event running = known != _events.end() ? *known : _config.events.get(id);
        if (running && !running->expired) addEventQuests(*running);
    });
}

TextFieldTimerUtil* EventManager::timerUtil(const EventCollectionModule& module) const {
    const auto found = _questPeriods.find(module.specialEventId);
    return found == _questPeriods.end() ? nullptr : found->second.get();
}

void EventManager::setHardLevel(const EventDef& event, HardNode wish) {
    if (!event.minimap || event.minimap->hardLevels.empty()) return;
    Progress progress = event.progress();
    const int goals = int(event.getGoals().size()), now = progress.eventModPosition;
    const bool isPlaced = now >= 0 && now < goals;
    if (std::ssize(progress.completedGoals) < event.minimap->hardLevelsLevel || goals <= int(isPlaced))
        return;
    if (now >= 0 && wish == HardNode::PlaceOnce) return;
    const int drawn = rt::runtime().random().below(goals - isPlaced);
    progress.eventModPosition = drawn + (isPlaced && drawn >= now);
    progress.save();
}

void EventManager::loadEOCLevel(const EventDef& event, Scenes scenes, const LevelDef* won) {
    if (!event.eoc || (won && won->source.empty())) return;
    EocFlowManager& flow = eocEventLevelFlowManager(event);
    flow.currentLevelId =
        LevelPoolManager::instance().generateLevelBasedOfType(event, LevelPoolManager::DTE_LEVEL);
    flow.levels = BootstrapConfig::getLevelDictionary().getLevelFiles(
        (flow.currentLevelId - 1) / EventDef::LEVELS_IN_A_WORLD + 1);
    if (flow.levels.empty()) return;
    LevelLoaderHelper::getInstance().enqueueLevels({flow.levels.front()});
    if (scenes == Scenes::Load)
        Singleton::assetLoader().loadScenes(
            "eoc_LoadAssets", [] {}, LoadDelay::None);
}

void EventManager::syncSocialData() {
    SocialDataManager& social = SocialDataManager::instance();
    SocialDataVO data = social.getData();
    data.boostEndTimes.clear();  // removes those of past events
    for (const EventDef& event : getActiveEvents())
        if (const Quest* quest = event.getQuest()) data.boostEndTimes[event.id] = quest->boostEndTime();
    if (data != social.getData()) social.setData(data);
}

bool EventManager::eventRequiresUpdate(const EventDef& event) {
    const auto numbersOf = [](std::string_view version) {
        std::array<int, 3> numbers{};
        const std::vector<std::string_view> parts = rt::StringUtil::split(version, '.');
        for (std::size_t i = 0; i < std::min(parts.size(), numbers.size()); ++i)
            numbers[i] = rt::Value(parts[i]).toInt();
        return numbers;
    };
    return numbersOf(Singleton::gameConfig().VERSION) < numbersOf(event.minVersion);
}

// ---- flows ----

template <class Flow> Flow& EventManager::flowOf(Flows& flows, const EventDef& event) {
    rt::Ref<rt::Object>& flow = flows[event.id];
    if (!flow) flow = rt::make<Flow>(event);
    return static_cast<Flow&>(*flow);
}

MinimapEventLevelFlowManager& EventManager::mapFlowOf(const EventDef& event) {
    if (event.minimap && event.minimap->isTerritory()) return territoryEventLevelFlowManager(event);
    return event.kind().road == EventKind::Run ? pointsEventLevelFlowManager(event)
                                               : minimapEventLevelFlowManager(event);
}

MinimapEventLevelFlowManager& EventManager::minimapEventLevelFlowManager(const EventDef& event) {
    return flowOf<MinimapEventLevelFlowManager>(_minimapFlowManagers, event);
}

PointsEventLevelFlowManager& EventManager::pointsEventLevelFlowManager(const EventDef& event) {
    return flowOf<PointsEventLevelFlowManager>(_pointsFlowManagers, event);
}

TerritoryEventLevelFlowManager& EventManager::territoryEventLevelFlowManager(const EventDef& event) {
    return flowOf<TerritoryEventLevelFlowManager>(_territoryFlowManagers, event);
}

EocFlowManager& EventManager::eocEventLevelFlowManager(const EventDef& event) {
    return flowOf<EocFlowManager>(_eocFlowManagers, event);
}

CollectorFlowManager& EventManager::collectorFlowManager(const EventDef& event) {
    return flowOf<CollectorFlowManager>(_collectorFlowManagers, event);
}

BattleRoyalRoundsFlowManager& EventManager::battleRoyalFlowManager(const EventDef& event) {
    return flowOf<BattleRoyalRoundsFlowManager>(_battleRoyalFlowManagers, event);
}

TeamVsTeamFlowManager& EventManager::teamVsTeamFlowManager(const EventDef& event) {
    return flowOf<TeamVsTeamFlowManager>(_teamVsTeamFlowManagers, event);
}

// ---- for developers ----

EventList EventManager::getDebugEventsList() const {
    EventList list = getConfiguredEvents();
    std::erase_if(list,
                  [](const EventDef& it) { return it.pvp || it.tvt || it.leaderboard || it.forComposite; });
    return list;
}

void EventManager::setDebugActiveEvent(Text id, const rt::Value& eventData) {
    readConfiguration();
    if (std::ranges::none_of(getDebugEventsList(), [id](const EventDef& event) { return event.id == id; }))
        return;
    Singleton::debugEventsLoader().initializeEvent(*_config.events.get(id), eventData);
    init();
}

void EventManager::wipeAllEventProgress() {
    Singleton::user().wipeEventProgress();
    for (const Event& event : _events) {
        if (!event->roundsModule) continue;
        event->roundsModule->updateRound(EventClock::now());
        event->roundsModule->updatePreviousRound();
    }
    init();
}

void EventManager::deactivateEvents() {
    _activeEvents.clear();
    for (const Event& event : std::exchange(_events, {})) event->enabled = false;
}

const EventDef& EventManager::activate(EventDef definition) {
    constexpr double DAY = 86'400'000;
    definition.enabled = true;
    if (definition.endTime == 0) definition.endTime = EventClock::now() + DAY;
    const auto isReplaced = [&definition](const Event& event) { return event->id == definition.id; };
    std::erase_if(_events, isReplaced);
    std::erase_if(_activeEvents, isReplaced);

    const Event event = std::make_shared<EventDef>(std::move(definition));
    _config.events[event->id] = event;
    if (event->composite) event->composite->searchForEvents(*event, _config.events);
    if (event->forComposite) return *event;
    _events.push_back(event);
    enlist(event);
    addEventQuests(*event);
    return *event;
}

}  // namespace game
