#include "services/gs/crm/CustomerRelationshipManager.h"

#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "runtime/net/Http.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/analytics/purchases/ExternalAnalytics.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/PlatformUtils.h"
#include "services/gs/core/Utils.h"
#include "services/gs/crm/CampaignEvents.h"
#include "services/gs/expr/Coercions.h"

#include <charconv>

namespace game::gs {

using Manager = DefaultCustomerRelationshipManager;
using rt::Value;
using Text = std::string_view;

namespace {

const Injectable<Manager, Environment, SystemServices, Backend, HttpManager, StateManager, AsyncOpManager,
                 CacheManager, Configuration, DeviceOnly>
    CLASS{"com.vantor.gs.crm.DefaultCustomerRelationshipManager"};

constexpr Logger LOG = getLogger("com.vantor.gs.crm.DefaultCustomerRelationshipManager");
constexpr int MOST_STEPS = 1000;  // campaigns and conditions that one trigger may check

std::string judiOfThisDevice() {
    if (!PlatformUtils::isMobile()) return {};
    return isolate([] { return PlatformUtils::getDeviceInfo()["judi"]; }).toString();
}

// A "%" that is not followed by two hex digits stays as it is.
std::string percentDecoded(Text text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        int byte = 0;
        const char* const digits = text.data() + i + 1;
        const bool isEscape = text[i] == '%' && i + 2 < text.size() &&
                              std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2 && byte >= 0;
        decoded += isEscape ? char(byte) : text[i];
        if (isEscape) i += 2;
    }
    return decoded;
}

void countUp(Value& counts, Text id) {
    counts.set(id, counts[id].toInt() + 1);
}

// Encodes the names and values of a text such as "a=1&b".
std::string encodedPairs(Text pairs) {
    std::string encoded;
    for (const Text pair : rt::StringUtil::split(pairs, '&')) {
        if (pair.empty()) continue;
        const std::size_t equals = pair.find('=');
        encoded.append("&").append(rt::urlEncode(pair.substr(0, equals)));
        if (equals != pair.npos) encoded.append("=").append(rt::urlEncode(pair.substr(equals + 1)));
    }
    return encoded;
}

}  // namespace

Manager::DefaultCustomerRelationshipManager(Environment& environment, SystemServices& system,
                                            Backend& backend, HttpManager& http, StateManager& state,
                                            AsyncOpManager& operations, CacheManager& cache,
                                            Configuration& configuration, DeviceOnlyPersistence& persistence)
    : _environment(environment), _system(system), _backend(backend), _http(http), _state(state),
      _operations(operations), _configuration(configuration), _persistence(persistence),
      _analyticsCd(environment.startupInfo()["analytics"]["id"].toString()), _judi(judiOfThisDevice()),
      _popupFactory(PopupFactory::create(system, cache)) {}

void Manager::build() {
    Object::build();
    if (_environment.startupInfo()["crm"]["enableDLC"].toBool())
        LOG.warn("DLCPopupFactory not available");  // the pictures still come from the network
    _handle = _persistence.registerObject(*this);
}

void Manager::recover(Text, int, const Value& blob) {
    if (!blob.isArray()) return;
    _unconfirmed = blob;
    for (const Value& completion : _unconfirmed.elements()) countCompletion(completion);
}

void Manager::onStartup() {
    on(_backend, GSEvent::CLIENT_ID_CHANGE, [this] { init(); });
    if (!_backend.clientId().empty()) init();
}

void Manager::init() {
    const Value& descriptor = _environment.startupInfo();
    const std::string home(GS::HOME.substr(0, GS::HOME.size() - 1));
    _baseUrl = sprintf("%s/crm/v%s/%s/%s/", descriptor["crm"]["url"].toString(home), VERSION,
                       descriptor["gameId"], _backend.clientId());
    if (!std::exchange(_listening, true)) {
        on(_system, SystemEvent::ACTIVATE, [this] { getInfo(Check::IfDue); });
        on(_state, GSEvent::SOCIAL_CONNECT, [this] { onStatusChange(); });
        on(_state, GSEvent::SOCIAL_DISCONNECT, [this] { onStatusChange(); });
        on(_system, GSEvent::GAME_LOCALE_CHANGED, [this] { onStatusChange(); });
        on(bus(), NotificationType::NETWORK_STATUS_CHANGED, [this](bool online) {
            if (online && _lacksSome) getInfo(Check::Forced);
        });
    }
    for (const std::string& link : std::exchange(_earlyLinks, {})) onDeeplink(link);
    afterMs(0, [this] { getInfo(Check::IfDue); });
}

// ---- requests to the server ----

void Manager::getInfo(Check check, const std::string& extraUrlParams) {
    const rt::Milliseconds now = _system.epochMilliseconds();
    if (check == Check::IfDue && now - _lastFetchCall <= CHECK_SPACING) return;
    _lastFetchCall = now;
    _lacksSome = false;
    for (const Value& completion : _unconfirmed.elements()) reportCompletion(completion);

    const Value& descriptor = _environment.startupInfo();
    std::string url =
        sprintf("%scheck?ts=%s&v=%s&l=%s", _baseUrl, now, _system.appVersion, _system.gameLocale());
    for (const auto& [name, value] : descriptor["crm"]["check_call_url_overrides"].members())
        url.append("&").append(name).append("=").append(value.toString());
    if (descriptor["height"].toBool() && descriptor["width"].toBool())
        url += sprintf("&height=%d&width=%d", descriptor["height"].toInt(), descriptor["width"].toInt());

    _http.load({.url = url + extraUrlParams,
                .timeout = CHECK_TIMEOUT,
                .successCallback =
                    guarded([this, now](const BasicHttpResponse& response) { onInfo(now, response.body); }),
                .errorCallback = guarded([this](const HttpError& error) {
                    askAgainLater();
                    LOG.info("Error while fetching CRM info: %s", error.message);
                })});
}

void Manager::askAgainLater() {
    _lacksSome = true;
    _askingAgain.cancel();
    _askingAgain = afterMs(CHECK_SPACING + 1, [this] {
        if (_lacksSome && Singleton::networkAvailable()) getInfo(Check::IfDue);
    });
}

void Manager::onInfo(rt::Milliseconds sentAt, const std::string& body) {
    if (sentAt < _lastFetchComplete) return;
    _lastFetchComplete = sentAt;
    try {
        extract(rt::parseJson(body, "the campaigns"));
    } catch (const rt::LoadError& error) {
        LOG.info("Error extracting CRM response", error);
    }
    fetchPictures();
}

void Manager::extract(const Value& answer) {
    const Value& user = answer["user"];
    if (!user.isObject()) throw APIError("The answer says nothing of the user");
    mergeAndTakeMax(_userTotal, user["total"]);
    mergeAndTakeMax(_userCooldowns, user["cooldowns"]);
    mergeAndTakeMax(_userCompletes, user["completes"]);
    for (const auto& [name, mine] : {std::pair("events", &_events), std::pair("triggers", &_triggers)}) {
        if (!answer[name].isObject()) throw APIError("The answer has no %s", name);
        *mine = answer[name];
    }
    _analytics = answer["analytics"];
    for (const Value& event : answer["analyticsEvents"].elements())
        Singleton::service<ExternalAnalytics>().trackEvent(event["type"].text(), event["data"]);
}

void Manager::mergeAndTakeMax(Value& ours, const Value& theirs) {
    for (const auto& [id, count] : theirs.members()) {
        if (!count.isNumber()) {
            LOG.warn("Error during mergeAndTakeMax: %s is no number", id);
            ours.remove(id);
        } else if (count.toDouble() > ours[id].toDouble()) {
            ours.set(id, count);
        }
    }
}

void Manager::fetchPictures() {
    try {
        PopupFactory::Files files;
        for (const auto& [id, campaign] : _events.members())
            std::ranges::move(_popupFactory->getFilesForEvent(campaign), std::back_inserter(files));
        _popupFactory->updateFileCache(files);
    } catch (const std::runtime_error& error) {
        LOG.info("Error while fetching CRM popup files", error);
    }
}

void Manager::onStatusChange() {
    _events = _triggers = Value::object();
    getInfo(Check::Forced);
}

void Manager::onDeeplink(const std::string& link) {
    constexpr Text RESET = "CRM/RESET/";
    if (_baseUrl.empty()) return _earlyLinks.push_back(link);
    if (const std::size_t reset = link.find(RESET); reset != link.npos) {
        const std::string rest = link.substr(reset + RESET.size()), wishes = rest.substr(0, rest.find('/'));
        if (!wishes.empty()) return getInfo(Check::Forced, encodedPairs(percentDecoded(wishes)));
    }
    if (link.find("CRM") == link.npos) return;
    const auto parts = rt::StringUtil::split(link, '?');
    Value given, fields = Value::object();
    for (const Text pair : rt::StringUtil::split(parts.size() > 1 ? parts[1] : Text(), '&')) {
        const std::size_t equals = std::min(pair.find('='), pair.size());
        given.set(percentDecoded(pair.substr(0, equals)),
                  percentDecoded(pair.substr(std::min(equals + 1, pair.size()))));
    }
    constexpr std::pair<Text, Text> FIELDS[] = {{"campaign_id", "eventId"},
                                                {"promo_type", "type"},
                                                {"trigger_type", "trigger"},
                                                {"source_application_cd", "sourceId"},
                                                {"click_id", "clickId"}};
    for (const auto& [field, parameter] : FIELDS) fields.set(field, given[parameter].toString());
    Singleton::service<ExternalAnalytics>().trackEvent("CRM_PROMO_REENGAGE", fields);
}

// ---- reports to the server ----

void Manager::report(Text operation, const Value& body, std::function<void()> confirmed) {
    _http.load({.url = _baseUrl + std::string(operation),
                .body = rt::toJson(body),
                .successCallback = [confirmed = std::move(confirmed)](const BasicHttpResponse&) {
                    if (confirmed) confirmed();
                }});
}

void Manager::fireAnalytics(Text type, Text trigger, Text eventId, const Value& clickAnalytics) {
    const Value& campaign = _events[eventId];
    Value fields = Value::object({{"campaign_id", eventId},
                                  {"promo_type", campaign["type"].toString("undefined")},
                                  {"trigger_type", trigger}});
    if (!_judi.empty()) fields.set("judi", _judi);
    for (const Value& more : {_analytics, campaign["analytics"], clickAnalytics})
        for (const auto& [name, value] : more.members()) fields.set(name, value);
    Singleton::service<ExternalAnalytics>().trackEvent(type, fields);
}

void Manager::markSeen(Text trigger, Text eventId, const Value& analytics) {
    fireAnalytics("CRM_PROMO_SEEN", trigger, eventId, analytics);
    const rt::Milliseconds now = _system.epochMilliseconds();
    _userCooldowns.set(eventId, now);
    countUp(_userTotal, eventId);
    countUp(_userSession, eventId);
    _userTriggers.set({trigger, eventId}, _userTriggers[trigger][eventId].toInt() + 1);

    const Value campaign = _events[eventId];
    const Value& limits = campaign["limits"];
    const Value* const reasons[] = {&campaign["ts"], &campaign["cooldown"], &limits["total"],
                                    &limits["session"], &limits["triggers"][trigger]};
    if (std::ranges::none_of(reasons, [](const Value* reason) { return Coercions::isTruthy(*reason); }))
        return;
    Value body = Value::object({{"ts", now}, {"trigger", trigger}, {"id", eventId}});
    if (Coercions::isTruthy(campaign["ts"])) body.set("hasTimer", true);
    report("seen", body);
}

void Manager::complete(const Value& receipt) {
    markComplete(receipt["trigger"].text(), receipt["id"].text(), receipt["analytics"], receipt["actionIds"]);
}

// Tells the server, unless the campaign may be completed any number of times. If the campaign is no longer in
// the list, we do not know its limit, so the server is told.
void Manager::markComplete(Text trigger, Text eventId, const Value& analytics, const Value& actionIds) {
    fireAnalytics("CRM_PROMO_COMPLETED", trigger, eventId, analytics);
    const Value campaign = _events[eventId];
    if (campaign.isObject() && !Coercions::isTruthy(campaign["completes"]) &&
        !Coercions::isTruthy(campaign["actionIds"]))
        return countUp(_userCompletes, eventId);

    Value completion = Value::object({{"trigger", trigger}, {"id", eventId}});
    if (actionIds.isArray()) {
        std::string joined;
        for (const Value& id : actionIds.elements())
            joined.append(joined.empty() ? "" : ",").append(id.toString());
        completion.set("actionIds", joined);
    }
    completion.set("ts", _system.epochMilliseconds());  // so that the server counts a repeated report once
    countCompletion(completion);
    _unconfirmed.add(completion);
    _handle.persist();
    reportCompletion(completion);
}

void Manager::countCompletion(const Value& completion) {
    countUp(_userCompletes, completion["id"].text());
    const std::string actions = completion["actionIds"].toString();
    for (const Text id : rt::StringUtil::split(actions, ','))
        if (!id.empty()) _userCompletedActions.add(Coercions::wrapped(rt::textToNumber(id)));
}

void Manager::reportCompletion(const Value& completion) {
    report("completed", completion, guarded([this, completion] {
               for (std::size_t i = _unconfirmed.size(); i-- > 0;)
                   if (_unconfirmed[i] == completion) _unconfirmed.removeElement(i);
               _handle.persist();
           }));
}

void Manager::redeem(CustomerRelationshipEvent& event, const std::string& code, Answered answered) {
    _redeeming.emplace_back(&event);
    _operations.asyncOp("promocode.redeem", Value::object({{"code", code}, {"type", event.data()["type"]}}),
                        guarded([this, event = rt::Weak(event), answered](const Value& answer) {
                            const Offer asker = event.lock();
                            std::erase(_redeeming, asker);
                            answered(*asker, answer);
                        }));
}

// ---- choosing a campaign ----

// One check of a trigger. It may lead to other triggers, so loops must be stopped.
class Manager::Look {
public:
    Look(Manager& manager, Text trigger) : _under(manager._triggersUnderWay) {
        if (_under.empty()) manager._stepsLeft = MOST_STEPS;
        if (std::ranges::count(_under, trigger)) throw APIError("%s leads back to itself", trigger);
        _under.emplace_back(trigger);
    }
    ~Look() { _under.pop_back(); }

private:
    std::vector<std::string>& _under;
};

void Manager::takeStep() {
    if (--_stepsLeft < 0) throw APIError("There is too much to look at");
}

std::vector<std::string> Manager::getAvailableTriggers() const {
    std::vector<std::string> names;
    for (const auto& [name, trigger] : _triggers.members()) names.push_back(name);
    return names;
}

rt::Ref<CustomerRelationshipEvent> Manager::checkForEvent(Text trigger) {
    return check(trigger, Purpose::Show);
}

bool Manager::isEventAvailable(Text trigger) {
    return bool(check(trigger, Purpose::Ask));
}

Manager::Offer Manager::check(Text trigger, Purpose purpose) {
    if (!_triggers.has(trigger)) return nullptr;
    try {
        Offer offer = choose(trigger, purpose);
        if (purpose == Purpose::Show) countUp(_triggerCounts, trigger);
        return offer;
    } catch (const std::runtime_error& error) {
        LOG.warn("Error during checkForEvent(%s)", trigger, error);
        return nullptr;
    }
}

Manager::Offer Manager::choose(Text trigger, Purpose purpose) {
    const Look look(*this, trigger);
    const Text type = _triggers[trigger]["type"].text();
    if (type == "rand") return chooseByWeight(trigger, purpose);
    if (type == "seq") return chooseNextInTurn(trigger, purpose);
    if (type == "wat") return chooseAll(trigger, purpose);
    return nullptr;
}

bool Manager::mayBeOffered(const std::string& eventId, Text trigger) {
    if (!isEventValid(eventId, trigger)) return false;
    if (_popupFactory->filesValid(_popupFactory->getFilesForEvent(_events[eventId]))) return true;
    _events.remove(eventId);
    askAgainLater();
    return false;
}

Manager::Offer Manager::chooseByWeight(Text trigger, Purpose purpose) {
    const Value candidates = _triggers[trigger]["events"];
    std::vector<std::pair<std::string, double>> offered;
    double total = 0;
    for (const Value& candidate : candidates.elements()) {
        const std::string id = candidate["id"].toString();
        const int weight = candidate["weight"].toInt();
        if (!mayBeOffered(id, trigger) || weight <= 0) continue;
        offered.emplace_back(id, total += weight);
    }
    const double drawn = _system.random() * total;
    for (const auto& [id, upTo] : offered)
        if (drawn < upTo) return buildDefaultCustomerRelationshipEvent(id, trigger, purpose);
    return nullptr;
}

// The next check continues after the campaign that is offered here.
Manager::Offer Manager::chooseNextInTurn(Text trigger, Purpose purpose) {
    for (std::size_t left = _triggers[trigger]["events"].size(); left > 0; --left) {
        Value turn = _triggers[trigger]["events"];
        const std::string id = turn[0].toString();
        turn.add(turn[0]).removeElement(0);
        _triggers.set({trigger, "events"}, turn);
        if (mayBeOffered(id, trigger)) return buildDefaultCustomerRelationshipEvent(id, trigger, purpose);
    }
    return nullptr;
}

Manager::Offer Manager::chooseAll(Text trigger, Purpose purpose) {
    const Value candidates = _triggers[trigger]["events"];
    std::vector<Campaign> offered;
    for (const Value& candidate : candidates.elements()) {
        const std::string id = candidate.toString();
        if (mayBeOffered(id, trigger)) offered.push_back({id, prepareEvent(id, trigger)});
    }
    if (offered.empty()) return nullptr;
    if (purpose == Purpose::Ask) return rt::make<ValidationEvent>();
    return rt::make<WaterfallCustomerRelationshipEvent>(*this, _system, *_popupFactory, trigger,
                                                        std::move(offered));
}

Manager::Offer Manager::buildDefaultCustomerRelationshipEvent(const std::string& eventId, Text trigger,
                                                              Purpose purpose) {
    try {
        Campaign campaign{eventId, prepareEvent(eventId, trigger)};
        if (purpose == Purpose::Ask)
            return _popupFactory->filesValid(_popupFactory->getFilesForEvent(campaign.record))
                       ? rt::make<ValidationEvent>()
                       : Offer();
        campaign.popup = _popupFactory->buildPopup(campaign.record);
        if (!campaign.popup) return nullptr;
        return rt::make<DefaultCustomerRelationshipEvent>(*this, _system, trigger, std::move(campaign));
    } catch (const std::runtime_error& error) {
        LOG.warn("Error loading promo %s", eventId, error);
        _events.remove(eventId);
        return nullptr;
    }
}

}  // namespace game::gs
