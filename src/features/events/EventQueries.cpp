// The queries about events, and their countdowns.
#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/EventUtils.h"
#include "features/events/maps/EventMapPopup.h"
#include "features/quests/GenericQuestManager.h"
#include "runtime/text/TextField.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/texts/TimeFormat.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {
namespace {

using namespace EventTypes;

const EventDef* firstOf(const EventList& events, auto matches) {
    const auto found = std::ranges::find_if(events, matches);
    return found == events.end() ? nullptr : &found->get();
}

// The matching event that ends last.
const EventDef* latestOf(const EventList& events, auto matches) {
    const EventDef* last = nullptr;
    for (const EventDef& event : events)
        if (matches(event) && (!last || event.endTime > last->endTime)) last = &event;
    return last;
}

bool isInTime(const EventDef& event) {
    return event.startTime < EventClock::now() && !EventClock::isOver(event);
}

// False for a contest in which the player has not taken part, or whose result has not arrived.
bool hasAnEndingToShow(const EventDef& event, const UserEventProgressVO& progress) {
    const bool hasScored = progress.getScoreForEvent(event.type) != 0;
    if (event.kind().isForTeams()) {
        if (!hasScored || !event.tvt || !event.tvt->user || !event.tvt->finalRewards ||
            event.tvt->user->score() <= 0)
            return false;
    } else if (event.tvt && (!event.tvt->finalRewards || !hasScored)) {
        return false;
    }
    if (event.leaderboard && (progress.currentProgress == 0 || !event.leaderboard->finalRewards))
        return false;
    if (event.fakePvp && progress.pvpScore >= 2 && !event.fakePvp->finalRewards) return false;
    return !event.pvp || (hasScored && (event.pvp->finalRewards || event.isWeekendLeague()));
}

double secondsLeft(const EventDef& event) {
    return (event.endTime - EventClock::now()) / 1000;
}

}  // namespace

// ---- active events ----

EventList EventManager::getActiveEvents(const Filter& filter) const {
    const auto passes = [](const std::string& code, const auto& only, const auto& never) {
        return (!only || std::ranges::count(*only, code) > 0) &&
               (!never || std::ranges::count(*never, code) == 0);
    };
    EventList list;
    for (const Event& event : _activeEvents)
        if (!event->expired && passes(event->type, filter.filterTypes, filter.ignoreTypes) &&
            passes(event->subtype, filter.filterSubTypes, filter.ignoreSubTypes) &&
            !(filter.filterCompleted && isEventComplete(*event)))
            list.emplace_back(*event);
    return list;
}

const EventDef* EventManager::getActiveEvent(Text type, Text subtype) const {
    return latestOf(getActiveEvents(), [=](const EventDef& event) {
        return (type.empty() || event.type == type) && event.subtype == subtype;
    });
}

const EventDef* EventManager::getActiveEventById(Text id) const {
    return id.empty() ? nullptr
                      : firstOf(getActiveEvents(), [id](const EventDef& event) { return event.id == id; });
}

const EventDef* EventManager::getActiveEventWithSpecialCurrency(Text currency) const {
    return firstOf(getActiveEvents(), [currency](const EventDef& event) {
        return event.minimap && event.minimap->currency == currency &&
               event.progress().claimedGoals.size() < event.minimap->goals.size();
    });
}

const EventDef* EventManager::getValidActiveEventForLevel(const LevelDef& level, int unlockedLevelId) const {
    EventList lowestFirst = getActiveEvents();
    std::ranges::reverse(lowestFirst);
    return firstOf(lowestFirst, [&](const EventDef& event) {
        return EventUtils(event).isLevelDefValid(level, unlockedLevelId);
    });
}

const EventDef* EventManager::getWeekendLeague() const {
    const EventDef* active = getActiveEvent(EVENT_TYPE_PLAYER_VS_PLAYER, EVENT_SUBTYPE_WEEKEND_LEAGUE);
    return active ? active : getInTimeEvent(EVENT_TYPE_PLAYER_VS_PLAYER, EVENT_SUBTYPE_WEEKEND_LEAGUE);
}

const EventDef* EventManager::flowEvent() const {
    return getActiveEventById(Singleton::sessionFlags().minimapCurrentFlow);
}

const EventDef* EventManager::runningStreak() const {
    return latestOf(getActiveEvents(),
                    [](const EventDef& event) { return event.kind().stake == EventKind::Streak; });
}

const EventDef* EventManager::runningKeyEvent() const {
    return getActiveEventWithSpecialCurrency(CURRENCY_TYPE_KEY);
}

const EventDef* EventManager::runningPot() const {
    return latestOf(getActiveEvents(),
                    [](const EventDef& event) { return event.kind().stake == EventKind::Pot; });
}

const EventDef* EventManager::eventBeyondTheMap() const {
    const EventDef* party = getActiveEvent(EVENT_TYPE_EOC);
    return party ? party : latestOf(getActiveEvents(), [](const EventDef& event) {
        return event.kind().road == EventKind::BeyondTheMap;
    });
}

bool EventManager::eventsWithLowTimeLeft() const {
    return std::ranges::any_of(_activeEvents, [](const Event& event) {
        return event->endTime - EventClock::now() < TIME_LEFT_PERCENT * (event->endTime - event->startTime);
    });
}

// ---- known events ----

const EventDef* EventManager::getEvent(Text id) const {
    return findKnown(id).get();
}

EventManager::Event EventManager::findKnown(Text id) const {
    const auto findIn = [id](const std::vector<Event>& events) {
        const auto found = std::ranges::find(events, id, &EventDef::id);
        return found == events.end() ? nullptr : *found;
    };
    if (id.empty()) return nullptr;
    for (const Event& event : _events) {
        if (event->id == id) return event;
        if (const Event part = event->composite ? findIn(event->composite->events) : nullptr) return part;
    }
    return nullptr;
}

EventList EventManager::getEvents(Text type) const {
    EventList list;
    for (const Event& event : _events) {
        list.emplace_back(*event);
        std::ranges::copy(event->subEvents(), std::back_inserter(list));
    }
    std::erase_if(list, [type](const EventDef& event) { return event.type != type; });
    return list;
}

bool EventManager::isEventComplete(const EventDef& event) const {
    return event.kind().canBeCompleted && event.progress().completed;
}

EventList EventManager::getEventsWithUnclaimedRewards() const {
    EventList list;
    for (const Event& event : _events)
        if (event->hasUnclaimedRewards()) list.emplace_back(*event);
    return list;
}

EventList EventManager::getEventsWithUnshownEndPopup(League league) const {
    EventList list;
    for (const Event& event : _events) {
        if (!event->expired || !event->kind().endsWithAPopup) continue;
        UserEventProgressVO progress = event->progress();
        if (!progress.eventShowed || progress.completed || progress.shownCompleted ||
            Singleton::user().unlockedLevelId() < event->minLevel || !hasAnEndingToShow(*event, progress) ||
            (FeaturesConfig::EVENTS_REWARD_POPUP() && !event->hasItsNotice()))
            continue;
        if (event->fakePvp && progress.pvpScore < 2) {  // its score starts at 1
            progress.shownCompleted = true;
            progress.save();
            continue;
        }
        // The popup at the event's end shows the quest's icon, so a missing quest is added again.
        if (event->getQuestObject().isObject() && !event->getQuest())
            Singleton::questManager().addEventQuest(event->id, QuestVO::from(event->getQuestObject()));
        if (!event->isWeekendLeague() || league == League::Included) list.emplace_back(*event);
    }
    return list;
}

bool EventManager::isAResultAwaited() const {
    return std::ranges::any_of(_events, [](const Event& event) {
        return event->expired && event->kind().endsWithAPopup && event->standings() && event->tookPart() &&
               !event->progress().shownCompleted && !EventRewardManager::finalResultOf(*event);
    });
}

// ---- configured events ----

const EventDef* EventManager::getConfiguredEvent(Text id) const {
    return findConfigured(id).get();
}

EventManager::Event EventManager::findConfigured(Text id) const {
    const Event* event = _config.events.find(id);
    return event ? *event : findKnown(id);
}

EventList EventManager::getConfiguredEvents() const {
    EventList list;
    for (const auto& [id, event] : _config.events) list.emplace_back(*event);
    return list;
}

EventList EventManager::getInTimeEvents(Art art) const {
    EventList list = getConfiguredEvents();
    std::erase_if(list, [art](const EventDef& event) {
        return !event.enabled || event.eoc || event.forComposite || !isInTime(event) ||
               (art == Art::Loaded && !event.hasItsNotice());
    });
    return list;
}

const EventDef* EventManager::getInTimeEvent(Text type, Text subtype) const {
    return firstOf(getConfiguredEvents(), [=](const EventDef& event) {
        return (type.empty() || event.type == type) && (subtype.empty() || event.subtype == subtype) &&
               isInTime(event) && event.minLevel <= Singleton::user().unlockedLevelId() &&
               event.hasItsNotice();
    });
}

// ---- countdowns ----

void EventManager::watch(Text eventId) {
    if (const EventDef* event = getEvent(eventId); event && event->expired) return;
    _eventTimerDict[std::string(eventId)];
    if (!Singleton::appInBackground()) onAppActivate();
}

void EventManager::endNow(Text eventId) {
    const auto known = std::ranges::find(_events, eventId, &EventDef::id);
    if (known == _events.end()) return;
    (*known)->endTime = 0;
    watch(eventId);
}

// True from the start of a level on the event's map until that map has opened again. On a trail and in the
// Tug of War, it stays true until the prizes have been shown too. False after a lost level.
bool EventManager::waitsForItsLevel(const EventDef& event) {
    const RoundRecord round = RoundRecord::current();
    if (!(event.minimap || event.territory) || round.flow() != event.id ||
        round.outcome == RoundRecord::Outcome::Lost || ScreenID::active() != ScreenID::GAME_MAIN_SCREEN)
        return false;
    return !EventMapPopup::isUp() || (event.minimap && Singleton::eventRewardManager().isShowing());
}

void EventManager::startTimer(rt::TextField& field, Text eventId) {
    const EventDef* event = getEvent(eventId);
    if (event && event->expired) return;
    watch(eventId);
    _eventTimerDict.find(eventId)->second.timers.emplace_back(field);
    field.setText(TimeFormat::formatTimeAdaptive(event ? std::round(secondsLeft(*event)) : 0));

    for (rt::Container* above = field.parent(); above; above = above->parent()) {
        if (!dynamic_cast<BaseUIBuilderPopup*>(above)) continue;
        once(*above, BaseUIBuilderPopup::CLOSE_POPUP,
             [this, shown = rt::Weak(field), id = std::string(eventId)] {
                 if (shown) endTimer(*shown.get(), id);
             });
    }
}

void EventManager::endTimer(const rt::TextField& field, Text eventId) {
    if (const auto entry = _eventTimerDict.find(eventId); entry != _eventTimerDict.end())
        std::erase_if(entry->second.timers,
                      [&field](const auto& timer) { return !timer || timer.get() == &field; });
}

void EventManager::onAppActivate() {
    if (!_timer.active() && !_eventTimerDict.empty()) _timer = everyMs(1000, [this] { onTimer(); });
}

void EventManager::onTimer() {
    // Iterates over a copy, as a countdown may change the map.
    for (const auto& [id, countdown] : decltype(_eventTimerDict)(_eventTimerDict)) {
        const EventDef* event = getEvent(id);
        const bool goesOn = event && (secondsLeft(*event) >= 0 || waitsForItsLevel(*event));
        for (const auto& timer : countdown.timers)
            if (timer) timer.get()->setText(TimeFormat::formatTimeAdaptive(goesOn ? secondsLeft(*event) : 0));
        if (goesOn) continue;
        _eventTimerDict.erase(id);
        if (event) onTimeUp(id);
    }
}

void EventManager::onTimeUp(const std::string& eventId) {
    const auto known = std::ranges::find(_events, eventId, &EventDef::id);
    if (known != _events.end()) checkBasicConditions(Event(*known), EventClock::now());
    std::erase_if(_activeEvents, [&eventId](const Event& event) { return event->id == eventId; });
    if (_expiredEvents.insert(eventId).second)
        bus().send(NotificationType::EVENT_EXPIRED, {std::string(eventId)});
}

}  // namespace game
