#include "services/analytics/client/AnalyticsManager.h"

#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/net/Http.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"

namespace game {
namespace {

using rt::Value;

constexpr std::size_t MOST_WAITING = 500;
constexpr int MOST_DISCOVERIES = 4;
constexpr std::int64_t FIRST_PAUSE_MS = 10'000;

AnalyticsLoaders& transport() {
    return Singleton::service<AnalyticsLoaders>();
}

std::string baseAddress() {
    return Singleton::gameConfig().descriptor["analyticsUrl"].toString();
}

[[noreturn]] void refuse(std::string_view why) {
    throw std::runtime_error("AnalyticsManager - " + std::string(why));
}

void stamp(Value& values) {
    values.set("event_unix_tm", double(rt::now()) / 1000);
}

std::vector<std::string_view> namesIn(std::string_view list) {
    std::vector<std::string_view> names = rt::StringUtil::split(list, ',');
    std::erase(names, "");
    return names;
}

}  // namespace

AnalyticsManager& AnalyticsManager::sharedInstance() {
    return Singleton::service<AnalyticsManager>();
}

void AnalyticsManager::init(std::string_view appId, std::string_view appVersion, const Value& values) {
    if (appId.empty()) refuse("Application ID is empty");
    if (appVersion.empty()) refuse("Application version is empty");
    if (values.isNothing()) throw std::runtime_error("Dictionary can´t be null");
    _appId = appId;
    _appVersion = appVersion;
    _bundleId = values["bundleId"].toString();
    _helper = PlatformHelper::getPlatformHelper(values);
    _setup = Setup::WaitingForDiscovery;
    discover(1);
}

void AnalyticsManager::discover(int attempt) {
    request({.url = baseAddress() + "get_server.php?application_cd=" + rt::urlEncode(_appId)})
        .then([this, attempt](const rt::HttpResponse& response) {
            const bool unreadable = response.ok() && !takeSettings(response.body);
            if (unreadable && attempt < MOST_DISCOVERIES)
                afterMs(FIRST_PAUSE_MS << (attempt - 1), [this, attempt] { discover(attempt + 1); });
            finishSetup();
        });
}

bool AnalyticsManager::takeSettings(const std::string& body) {
    Value data;
    try {
        data = rt::parseJson(body)["data"];
    } catch (const rt::LoadError&) {
        return false;
    }
    _batchSize = data["max_hooks_cache"].toInt(_batchSize);
    transport().setMaxEvents(_batchSize);
    if (data.has("deny_app")) _denied = data["deny_app"] == "true";
    if (const auto ids = namesIn(data["denied_hooks"].text()); !ids.empty())
        _deniedIds.assign(ids.begin(), ids.end());
    return data.isObject();
}

void AnalyticsManager::finishSetup() {
    if (std::exchange(_setup, Setup::Finished) == Setup::Finished) return;
    if (_startDeferred) startSession();
    try {
        for (const Events& event : std::exchange(_waiting, {})) trackEvent(event.id, event.values);
    } catch (const std::runtime_error&) {
        // If one event fails, the events that were waiting behind it are dropped, too.
    }
    if (_endDeferred) endSession();
}

void AnalyticsManager::requireInit() const {
    if (_setup == Setup::NotInitialised)
        refuse("Object has not been initialized, call init() function first");
}

void AnalyticsManager::startSession() {
    requireInit();
    _startDeferred = _setup != Setup::Finished;
    _endDeferred &= !_startDeferred;
    if (_startDeferred || _denied) return;
    _sessionStarted = true;
    _sessionId = rt::now() / 1000;

    Value values = _helper->getAllAttributes();
    values.set("appVersion", _appVersion).set("library_cd", VERSION).set("bundle_id", _bundleId);
    values.set("timezone", rt::runtime().time().utcOffsetMinutes() / 60.0)
        .set("orig_id", _helper->getUserId());
    if (!_helper->getSource().empty()) values.set("source", _helper->getSource());
    send(EVENT_SESSION_ID_AVAILABLE, _sessionId);
    transport().startSessionLoader({baseAddress(), _appId, _helper->getUserId(), std::string(VERSION)},
                                   values);
    if (!transport().getSessionRecord()) trackEvent("USER_DATA", _helper->getAllAttributes());
}

void AnalyticsManager::endSession() {
    _endDeferred = !_sessionStarted;
    if (_endDeferred || _denied) return;
    transport().endSessionLoader(
        Value::object({{"event_unix_tm", rt::now() / 1000}, {"sessionType", "end"}}));
}

// Returns false if the event has to wait, or if the service does not want it.
bool AnalyticsManager::admits(std::string_view id, const Value& values) {
    requireInit();
    if (_setup != Setup::Finished) {
        if (_waiting.size() < MOST_WAITING) _waiting.push_back({std::string(id), values});
        return false;
    }
    if (!_sessionStarted) refuse("Session has not been initalized, call startSession()");
    if (id.empty()) refuse("Event name is empty");
    if (_denied || std::ranges::count(_deniedIds, id)) return false;
    if (id == "MTX_TXT" || id == "MTX_TXN")
        throw std::runtime_error(
            "event type " + std::string(id) +
            " is not allowed in AnalyticsManager. MTX tracking is not supported anymore through this class");
    return true;
}

void AnalyticsManager::trackEvent(std::string_view id, Value values) {
    if (!admits(id, values)) return;
    stamp(values);
    transport().addEvent({std::string(id), values.set("appVersion", _appVersion)});
    if (id == "USER_DATA" || std::ssize(transport().getEventsTracked()) >= _batchSize) flush();
}

void AnalyticsManager::trackCumulativeEvent(std::string_view id, Value values, std::string_view keyList,
                                            std::string_view cumulativeList) {
    if (!admits(id, values)) return;
    stamp(values);
    std::vector<Events>& queue = transport().getEventsTracked();
    const auto same = std::ranges::find_if(queue, [&](const Events& queued) {
        return queued.id == id && std::ranges::all_of(namesIn(keyList), [&](std::string_view key) {
                   return values.has(key) && queued.values[key] == values[key];
               });
    });
    if (same == queue.end())
        queue.push_back({std::string(id), values});
    else
        for (const std::string_view name : namesIn(cumulativeList))
            same->values.set(name, same->values[name].toInt64() + values[name].toInt64());
    if (std::ssize(queue) == _batchSize) flush();
}

void AnalyticsManager::flush() {
    transport().innerTrackEvent();
}

}  // namespace game
