// Decides whether a trigger may offer a campaign now, and prepares the copy that is offered.
#include "data/DataUtils.h"
#include "runtime/net/Http.h"
#include "services/gs/core/PlatformUtils.h"
#include "services/gs/crm/CustomerRelationshipManager.h"
#include "services/gs/eval/Evaluator.h"
#include "services/gs/expr/Coercions.h"
#include "services/gs/expr/ExpressionEvaluator.h"

namespace game::gs {

using Manager = DefaultCustomerRelationshipManager;
using Coercions::isTruthy;
using rt::Value;
using Text = std::string_view;

namespace {

constexpr int MOST_TEMPLATES = 100;

// If the limit is missing or 0, there is no limit.
bool isBelow(const Value& count, const Value& limit) {
    return !isTruthy(limit) || count.toDouble() < limit.toDouble();
}

bool isWithinItsTime(const Value& campaign, double now) {
    const Value &start = campaign["startTime"], &end = campaign["endTime"], &ownEnd = campaign["ts"];
    return (!isTruthy(start) || start.toDouble() <= now) && (!isTruthy(end) || end.toDouble() >= now) &&
           (!isTruthy(ownEnd) || ownEnd.toDouble() >= now);
}

// Panels are never offered: they draw nothing, so the player could not close them.
bool isAPanel(const Value& campaign) {
    const Text kind = campaign["popup"]["type"].text();
    return kind == "social_panel" || kind == "sale_panel";
}

// ---- templates in links: "https://hollowmere.example/news?player={{clientId}}" ----

bool isOfAnExpression(char letter) {
    return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') ||
           (letter >= 'A' && letter <= 'Z') || Text("_.() \t\r\n\f\v").find(letter) != Text::npos;
}

Text findTemplate(Text link) {  // including its braces
    for (std::size_t open = 0; (open = link.find("{{", open)) != Text::npos; ++open) {
        const Text rest = link.substr(open + 2);
        const auto length = std::size_t(std::ranges::find_if_not(rest, isOfAnExpression) - rest.begin());
        if (length > 0 && rest.substr(length).starts_with("}}")) return link.substr(open, length + 4);
    }
    return {};
}

std::string filled(std::string link, const Value& record) {
    for (int i = 0; i < MOST_TEMPLATES; ++i) {
        const Text found = findTemplate(link);
        if (found.empty()) break;
        const Value value =
            ExpressionEvaluator(found.substr(2, found.size() - 4)).evaluate(Value::object(), record);
        const std::string text = value.isNothing() ? "null" : rt::urlEncode(Coercions::toText(value));
        link.replace(std::size_t(found.data() - link.data()), found.size(), text);
    }
    return link;
}

}  // namespace

// ---- validation ----

bool Manager::isEventValid(const std::string& eventId, Text trigger) {
    takeStep();
    const Value campaign = _events[eventId];
    if (!campaign.isObject() || isAPanel(campaign)) return false;
    if (!isWithinItsTime(campaign, double(_system.epochMilliseconds()))) return false;
    if (!isWithinItsLimits(campaign, eventId, trigger) || !passesItsConditions(campaign)) return false;
    const Value& linked = campaign["linkedTrigger"];
    return !isTruthy(linked) || (_triggers.has(linked.text()) && choose(linked.text(), Purpose::Ask));
}

bool Manager::isWithinItsLimits(const Value& campaign, Text eventId, Text trigger) const {
    const auto wasDone = [this](const Value& id) {
        return std::ranges::count(_userCompletedActions.elements(),
                                  Value(Coercions::wrapped(Coercions::toNumber(id)))) > 0;
    };
    if (std::ranges::any_of(campaign["actionIds"].elements(), wasDone)) return false;

    const Value &limits = campaign["limits"], &cooldown = campaign["cooldown"], &delay = campaign["delay"];
    const double restedAt = _userCooldowns[eventId].toDouble() + cooldown.toDouble();
    return isBelow(_userCompletes[eventId], campaign["completes"]) &&
           (!isTruthy(cooldown) || restedAt <= double(_system.epochMilliseconds())) &&
           isBelow(_userTotal[eventId], limits["total"]) &&
           isBelow(_userSession[eventId], limits["session"]) &&
           isBelow(_userTriggers[trigger][eventId], limits["triggers"][trigger]) &&
           (!isTruthy(delay[trigger]) || !isBelow(_triggerCounts[trigger], delay[trigger]));
}

bool Manager::passesItsConditions(const Value& campaign) {
    const Value conditions = campaign["clientLimitations"];
    if (conditions.empty()) return true;
    const Value seen =
        Value::object({{"session", _userSession}, {"total", _userTotal}, {"triggers", _userTriggers}});
    const Value record = Value::object({{"cooldowns", _userCooldowns},
                                        {"promosCompleted", _userCompletes},
                                        {"promosSeen", seen},
                                        {"state", _state.userState()},
                                        {"currentTime", _system.epochMilliseconds()},
                                        {"triggersSeen", _triggerCounts},
                                        {"usedActionIds", _userCompletedActions}});
    return std::ranges::all_of(conditions.elements(), [&](const Value& condition) {
        takeStep();
        return eval::Evaluator(condition.toString(), record).evaluateBoolean();
    });
}

// ---- the copy that is offered ----

// Starts the campaign's countdown when it is first chosen. The server counts from the moment when the player
// first saw the campaign, and its next list replaces our countdown.
void Manager::startPersonalTimer(Text eventId) {
    Value campaign = _events[eventId];
    if (!isTruthy(campaign["runTime"])) return;
    campaign.set("ts", double(_system.epochMilliseconds()) + campaign["runTime"].toDouble());
    campaign.remove("runTime");
    if (isTruthy(campaign["assignmentEndtime"])) campaign.remove("endTime");
    _events.set(eventId, campaign);
}

Value Manager::prepareEvent(const std::string& eventId, Text trigger) {
    startPersonalTimer(eventId);
    Value prepared = _events[eventId];
    if (const Value overrides = prepared["overrides"]; !overrides.isNothing()) {
        if (overrides[trigger].isArray()) rt::DataUtils::applyDeltaInPlace(prepared, overrides[trigger]);
        prepared.remove("overrides");
    }

    const Value data = prepared["data"];
    const NEXHandler device("com.vantor.mobile.VantorMobile");
    if (isTruthy(data["deeplink"]) && isTruthy(data["appScheme"]) && device.callExists("appInstalled") &&
        device.call("appInstalled", {data["appScheme"]}).toBool())
        prepared.set({"data", "link"}, data["deeplink"]);

    const std::string link = prepared["data"]["link"].toString();
    if (!findTemplate(link).empty())
        prepared.set({"data", "link"}, filled(link, linkRecord(eventId, trigger, prepared)));
    return prepared;
}

Value Manager::linkRecord(Text eventId, Text trigger, const Value& prepared) const {
    return Value::object({{"eventId", eventId},
                          {"clientId", _backend.clientId()},
                          {"deviceId", _system.deviceIdentifier},
                          {"socialId", _state.socialId().empty() ? Value(nullptr) : Value(_state.socialId())},
                          {"currentTime", _system.epochMilliseconds()},
                          {"appVersion", _system.appVersion},
                          {"osVersion", _system.osVersion},
                          {"deviceModel", _system.deviceModel},
                          {"locale", _system.gameLocale()},
                          {"store", _system.store},
                          {"state", _state.userState()},
                          {"config", _configuration.data()},
                          {"event", prepared},
                          {"trigger", trigger},
                          {"analyticsCd", _analyticsCd}});
}

}  // namespace game::gs
