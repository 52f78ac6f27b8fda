#include "services/oldcrm/VantorCRMManager.h"

#include "data/Log.h"
#include "data/formats/Json.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/net/Http.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/analytics/client/AnalyticsManager.h"

namespace game {

using rt::Value;

namespace {

constexpr rt::Logger LOG = rt::getLogger("VantorCRMManager");
constexpr std::int64_t IDLE_TIMEOUT = 2500;

std::int64_t now() {  // whole seconds, rounded up
    return (rt::now() + 999) / 1000;
}

void track(const char* event, const Value& campaign, Value more = Value::object()) {
    more.set("campaign_id", campaign["_id"])
        .set("promo_type", campaign["type"])
        .set("trigger_type", campaign["eventTypeId"]);
    try {
        AnalyticsManager::sharedInstance().trackEvent(event, more);
    } catch (const std::runtime_error&) {  // analytics are not available
    }
}

}  // namespace

VantorCRMManager& VantorCRMManager::instance() {
    return Singleton::service<VantorCRMManager>();
}

std::string VantorCRMManager::address(std::string_view operation) const {
    const Value& urls = Singleton::gameConfig().descriptor["oldCampaignsUrls"];
    return urls[_settings.staging ? "DEV" : "LIVE"].toString() + "/" + _settings.gameId + "/" +
           _settings.userId + "/" + std::string(operation);
}

void VantorCRMManager::init(Settings settings) {
    _settings = std::move(settings);
    _events.clear();
    _shownEvents.clear();
    _initComplete = false;

    std::string url = address("check") + "?ts=" + std::to_string(now());
    if (!_settings.version.empty()) url += "&v=" + _settings.version;
    if (!_settings.size.empty()) url += "&size=" + _settings.size;
    for (const auto& [name, value] : _settings.additionalParams.members())
        url.append("&").append(name).append("=").append(value.toString());

    rt::HttpRequest fetch{.url = url,
                          .idleTimeout = _settings.timeout > 0 ? _settings.timeout : IDLE_TIMEOUT};
    if (!_settings.platform.empty())
        fetch.headers.push_back({"User-Agent", "Hollowmere VANTORPLATFORM=" + _settings.platform});
    _fetching.end();
    _fetching.request(std::move(fetch)).then([this](const rt::HttpResponse& response) {
        if (response.failure == rt::HttpResponse::Failure::None && response.status == 200)
            return onFetched(response.body);
        LOG.info("The campaigns cannot be fetched: %d %s", response.status, response.error.c_str());
        send(VantorCRMEvent::INIT_FAILURE);
    });
}

void VantorCRMManager::onFetched(const std::string& body) {
    const Value answer = rt::tryParseJson(body).value_or(Value());
    if (!answer.isObject()) {
        LOG.error("The campaigns cannot be read: %s", body.substr(0, 200).c_str());
        return send(VantorCRMEvent::INIT_FAILURE);
    }
    _eventsSeen = answer["__seen__"][0].isObject() ? answer["__seen__"][0] : Value::object();
    _carouselInfo = answer["__carousel__"][0];
    for (const auto& [trigger, campaigns] : answer.members())
        if (!trigger.starts_with("__") && campaigns.isArray())
            _events[trigger] = {campaigns.elements().begin(), campaigns.elements().end()};
    _initComplete = true;
    send(VantorCRMEvent::INIT_SUCCESS);
}

void VantorCRMManager::requireInit(const char* purpose) const {
    if (!_initComplete) throw rt::LoadError(std::string("VantorCRMManager must be inited before ") + purpose);
}

// ---- choosing a campaign ----

bool VantorCRMManager::checkEventValid(const Value& campaign, Campaigns& list) {
    const std::string id = campaign["_id"].toString();
    const Value &most = campaign["maxTimesShown"], &start = campaign["startTime"], &end = campaign["endTime"],
                &cooldown = campaign["cooldown"];
    if (!most.isNothing() && _eventsSeen[id].toInt() >= most.toInt()) return false;
    if (!start.isNothing() && now() < start.toInt64()) return false;
    if (!end.isNothing() && now() > end.toInt64()) return false;

    const int timesPerSession = campaign["timesPerSession"].toInt();
    const auto shown = _shownEvents.find(id);
    if (shown == _shownEvents.end()) {
        if (timesPerSession >= 0 && timesPerSession <= 1) return true;  // not put back into the list
        list.push_back(campaign);
        _shownEvents[id] = {1, now()};
        return true;
    }
    if (!cooldown.isNothing() && now() < cooldown.toInt64() + shown->second.ts) {
        list.push_back(campaign);
        return false;
    }
    shown->second = {shown->second.count + 1, now()};
    if (timesPerSession < 0 || timesPerSession > shown->second.count) list.push_back(campaign);
    return true;
}

Value VantorCRMManager::checkForEvent(const std::string& eventTypeId) {
    requireInit("checking for actions");
    const auto found = _events.find(eventTypeId);
    if (found == _events.end()) return nullptr;
    for (std::size_t left = found->second.size(); left > 0; --left) {
        const Value campaign = Value(found->second.front()).set("eventTypeId", eventTypeId);
        found->second.pop_front();
        if (checkEventValid(campaign, found->second)) return campaign;
    }
    return nullptr;
}

Value VantorCRMManager::checkForEvents(const std::string& eventTypeId) {
    requireInit("checking for actions");
    const auto found = _events.find(eventTypeId);
    if (found == _events.end() || _carouselInfo.isNothing()) return nullptr;
    std::deque<Value> valid;  // in reverse order
    for (std::size_t left = found->second.size(); left > 0; --left) {
        const Value campaign = Value(found->second.front()).set("eventTypeId", eventTypeId);
        found->second.pop_front();
        if (checkEventValid(campaign, found->second)) valid.push_front(campaign);
    }
    if (valid.empty()) return nullptr;
    Value events = Value::array();
    for (const Value& campaign : valid) events.add(campaign);
    return Value::object({{"carousel", _carouselInfo}, {"events", events}});
}

// ---- reports to the server ----

void VantorCRMManager::report(std::string_view operation, std::string_view field, const Value& value) {
    request({.url = address(operation),
             .body = std::string(field) + "=" + rt::urlEncode(value.toString()),
             .headers = {{"Content-Type", "application/x-www-form-urlencoded"}}});
}

void VantorCRMManager::markEventShown(const Value& event) {
    track("APP_PROMO_SHOWED", event);
    const std::string id = event["_id"].toString();
    if (event.has("maxTimesShown")) _eventsSeen.set(id, _eventsSeen[id].toInt() + 1);
    report("seen", "id", id);
}

void VantorCRMManager::markEventCompletion(const Value& event) {
    requireInit("marking action completion");
    const Value& data = event["data"];
    Value goods = Value::object();
    if (event["type"] == "sale") goods.set("product_sku", data["package"].toString("?"));
    if (event["type"] == "sale_bundle")
        goods.set("item_id", data["name"].toString("?") + ":" + data["variation_id"].toString("?"));
    track("APP_PROMO_ACCEPTED", event, goods);

    const Value& action = event["actionId"];
    if (!action.isNothing()) report("mark", "actionId", action);
    for (auto& [trigger, campaigns] : _events)
        std::erase_if(campaigns, [&](const Value& other) {
            return other["_id"] == event["_id"] || (!action.isNothing() && other["actionId"] == action);
        });
    _shownEvents.erase(event["_id"].toString());
}

}  // namespace game
