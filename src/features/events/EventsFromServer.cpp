// Contests exist only if the server lists them. Its last lists are saved on the device, for the time before
// it has responded, and for playing offline.
#include "data/Errors.h"
#include "data/Log.h"
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/Contests.h"
#include "features/events/contests/GSLeaderboardsManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/RewardNotifications.h"
#include "services/bus/SocialNotifications.h"
#include "services/player/LocalPersist.h"
#include "services/player/RoundRecord.h"

namespace game {

struct EventManager::ServerList {
    std::string_view key;
    rt::Value LocalData::*cache;
    bool EventManager::*check;
    rt::Value (*entryOf)(const std::string& id, const rt::Value& data);
    bool (*holds)(const EventDef&);
};

namespace {

using namespace EventModuleTypes;

// The last edition of a repeating contest is open only to players who have begun it.
bool isOpenToThePlayer(const std::string& id, const rt::Value& data) {
    return !data["stopRepeat"].toBool() || UserEventProgressVO::of(id).currentProgress != 0;
}

rt::Value versusEntry(const std::string& id, const rt::Value& data) {
    rt::Value entry = data;
    entry.remove("type");
    if (!entry.has("enabled")) entry.set("enabled", isOpenToThePlayer(id, data));
    for (const Key module : {PVP_MODULE, TVT_MODULE})
        if (data.has(module)) entry.set({module, "_event"}, data);
    return entry;
}

rt::Value leaderboardEntry(const std::string& id, const rt::Value& data) {
    rt::Value entry = data;
    entry.set("enabled", !data.has("repeatable") || isOpenToThePlayer(id, data));
    if (data.has("repeatable")) entry.set("defaultConfigId", data["repeatable"]);
    if (!data.has("expirable")) entry.set("expirable", true);
    return entry.set(LEADERBOARD_MODULE,
                     rt::Value::object({{"_leaderboard", data},
                                        {"endScore", data["endScore"].toDouble()},
                                        {"fastCalculate", data["fastCalculate"].toBool()}}));
}

void readModulesAgain(EventDef& event, const rt::Value& data) {
    try {
        for (const Key module : MODULE_LIST)
            if (data.has(module)) event.parseEventModule(module, data);
    } catch (const rt::LoadError& error) {
        rt::getLogger("Events").warn("The server's news of %s cannot be read. %s", event.id.c_str(),
                                     error.what());
    }
}

}  // namespace

void EventManager::listenToServer() {
    using namespace NotificationType;
    const auto refresh = [this] { onRefreshGS(); };
    on(bus(), MAP_READY, refresh);
    on(bus(), NETWORK_STATUS_CHANGED, refresh);
    on(bus(), ACTIVATE, refresh);
    on(bus(), SIWA_LOGIN_SUCCESS, refresh);
    on(bus(), FB_CONNECT_POPUP_CLOSE, refresh);
    // A collection event is ranked on the device, perhaps later and offline, so its rivals are saved now.
    on(bus(), GROUP_UPDATED, [this](const AboutEvent& about) {
        const EventDef* event = getConfiguredEvent(about.id);
        if (!event) return;
        if (event->expired) return void(Singleton::eventRewardManager().settle(*event));
        EventRewardManager::takeBackEnding(*event);
        Contests::instance().processUsers(*event);
    });
    // A race to a certain score may be won before the event ends. The prize is then paid at once.
    on(bus(), REWARD_CALCULATED, [this](const AboutEvent& about) {
        if (const EventDef* event = getConfiguredEvent(about.id))
            Singleton::eventRewardManager().settle(*event);
    });
    if (Singleton::postInited() && !RoundRecord::isWinOwed()) getGSEvents();
}

// An older version of the game may have saved a win without counting it. Until that win is counted
// (see OwedWin), this does nothing: a contest must not end, or leave the list, without the win.
void EventManager::onRefreshGS() {
    if (RoundRecord::isWinOwed()) return;
    _expiredEvents.clear();
    const auto now = double(rt::sinceStart());
    if (!Singleton::networkAvailable() || now < _lastSaveTime) return;
    _lastSaveTime = now + PLUS_TIME;
    getGSEvents();
    for (const EventDef& event : getActiveEvents()) doGSAction(event);
    Singleton::service<GSLeaderboardsManager>().fetchMultipleTopUsers();
}

void EventManager::getGSEvents() {
    static constexpr ServerList VERSUS{"events", &LocalData::localGetEventsResponse,
                                       &EventManager::_gsEventsCheck, versusEntry,
                                       [](const EventDef& event) { return event.pvp || event.tvt; }};
    static constexpr ServerList BOARDS{"leaderboards", &LocalData::localGetLeaderboardsResponse,
                                       &EventManager::_gsLeaderboardCheck, leaderboardEntry,
                                       [](const EventDef& event) { return event.leaderboard.has_value(); }};
    for (const ServerList* list : {&VERSUS, &BOARDS})
        onServerList(*list, Singleton::localPersist().localData().*list->cache);
    Contests::instance().getEvents(
        guarded([this](const rt::Value& answer) { onServerList(VERSUS, answer); }));
    Contests::instance().getLeaderboards(
        guarded([this](const rt::Value& answer) { onServerList(BOARDS, answer); }));
}

void EventManager::onServerList(const ServerList& list, const rt::Value& response) {
    const rt::Value& listed = response[list.key];
    if (!listed.isObject()) return;
    if (Singleton::localPersist().localData().*list.cache != response)
        Singleton::localPersist().edit([&](LocalData& data) { data.*list.cache = response; });

    rt::Value news;
    for (const auto& [id, data] : listed.members()) {
        if (const Event event = _config.events.get(id))
            readModulesAgain(*event, data);
        else
            news.set(id, list.entryOf(id, data));
    }
    for (const auto& [id, event] : EventsById(_config.events))
        if (list.holds(*event) && !listed.has(id)) _config.events.erase(id);
    this->*list.check = true;
    if (news.empty()) return;

    EventsConfigVO arrived;
    arrived.fromJSONObject(rt::Value::object({{"events", news}}));
    for (const auto& [id, event] : arrived.events)
        if (news.has(id) && !getEvent(id)) _config.events[id] = event;
    for (const auto& [id, entry] : news.members())  // requests the new contests' groups
        if (const Event event = _config.events.get(id)) checkBasicConditions(event, EventClock::now());
    if (list.key == "leaderboards") Singleton::service<GSLeaderboardsManager>().fetchMultipleTopUsers();
}

// Keeps the higher score, the device's or the server's.
void EventManager::doGSAction(const EventDef& event) {
    Contests& contests = Contests::instance();
    if (event.pvp || event.tvt) {
        const std::optional<GSUserInfo>& player = event.pvp ? event.pvp->user : event.tvt->user;
        UserEventProgressVO progress = event.progress();
        const double lead = player ? progress.getScoreForEvent(event.type) - player->currentVal : 0;
        if (lead > 0) return contests.updateScore(event);
        if (lead < 0) {
            progress.setScoreForEvent(event.type, player->currentVal);
            progress.save();
        }
        contests.getGroup(event);
    }
    if (event.leaderboard) contests.fetchTopUsers(event);
    for (const EventDef& part : event.subEvents()) doGSAction(part);
}

}  // namespace game
