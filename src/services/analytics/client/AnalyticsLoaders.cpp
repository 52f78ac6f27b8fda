#include "services/analytics/client/AnalyticsLoaders.h"

#include "data/Log.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "runtime/net/Http.h"
#include "services/ServicesManager.h"
#include "services/analytics/client/AnalyticsStores.h"
#include "services/texts/TimeFormat.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Analytics");
constexpr AnalyticsLoaders::Seconds RESUME_WITHIN = 60;
constexpr auto isSession = &AnalyticsSharedObject::isSession;

AnalyticsSharedObject& cache() {
    return Singleton::service<AnalyticsSharedObject>();
}

AnalyticsLoaders::Answer answerOf(const rt::HttpResponse& response) {
    using Answer = AnalyticsLoaders::Answer;
    constexpr int TIMED_OUT = 408, TOO_EARLY = 425, TOO_MANY = 429;
    const int status = response.failure == rt::HttpResponse::Failure::None ? response.status : 0;
    if (status > 0 && status < 400) return Answer::Taken;
    const bool mayPass = status == TIMED_OUT || status == TOO_EARLY || status == TOO_MANY;
    return status >= 400 && status < 500 && !mayPass ? Answer::Refused : Answer::None;
}

std::string fieldOf(const Value& record) {
    const std::string session = "[" + record["sessionTime"].toString() + "]",
                      json = "json_val=" + record["JSON"].toString();
    if (isSession(record)) return rt::urlEncode("sessions" + session) + "=" + rt::urlEncode(json);
    return rt::urlEncode("events" + session + "[" + record["eventCount"].toString() + "]") + "=" +
           rt::urlEncode("event_cd=" + record["id"].toString() + "&" + json);
}

// A session's record is sent alone. Events are sent in groups, and "USER_DATA" ends a group.
std::vector<Value> firstGroupOf(std::vector<Value> records, int mostEvents) {
    std::size_t count = 0;
    while (count < records.size() &&
           (count == 0 || (!isSession(records[count]) && int(count) < mostEvents))) {
        const Value& taken = records[count++];
        if (isSession(taken) || taken["id"] == "USER_DATA") break;
    }
    records.resize(count);
    return records;
}

}  // namespace

void AnalyticsLoaders::startSessionLoader(const Sender& sender, Value startValues) {
    _forget_session = _lastSessionId != 0 && TimeFormat::timestamp() - _lastEndTime < RESUME_WITHIN;
    _startSessionDate = _forget_session ? _lastSessionId : TimeFormat::timestamp();
    if (_forget_session) return;
    _sender = sender;
    _judiId = startValues["judiId"].toString();
    startValues.remove("judiId");
    postSession("start", startValues);
}

void AnalyticsLoaders::endSessionLoader(const Value& endValues) {
    _lastEndTime = TimeFormat::timestamp();
    if (_forget_session) return;
    _lastSessionId = _startSessionDate;
    postSession("end", endValues);
}

void AnalyticsLoaders::postSession(std::string_view sessionType, Value values) {
    Value record = Value::object({{"sessionType", sessionType},
                                  {"sessionTime", _startSessionDate},
                                  {"currentTime", TimeFormat::timestamp()}});
    if (sessionType == "start") record.set("library_cd", _sender.library_cd);
    record.set("JSON", rt::toJson(values));
    const Value offline = Value(record).set(
        "JSON", rt::toJson(values.set("connexion", "offline").set("library_cd", _sender.library_cd)));
    post({record}, Gzip::IfWanted, [this, offline](Answer answer) {
        const bool succeeded = answer == Answer::Taken;
        if (succeeded) replayCache();
        if (succeeded || offline["sessionType"] == "end") innerTrackEvent();
        if (succeeded) return;
        cache().add(offline);
        cache().flush();
    });
}

// Within a batch, the newest event gets the lowest `eventCount`.
void AnalyticsLoaders::innerTrackEvent() {
    std::vector<Value> records;
    for (; !_eventsTracked.empty(); _eventsTracked.pop_back())
        records.push_back(Value::object({{"type", "event"},
                                         {"id", _eventsTracked.back().id},
                                         {"sessionTime", _startSessionDate},
                                         {"eventCount", _eventCount++},
                                         {"currentTime", TimeFormat::timestamp()},
                                         {"JSON", rt::toJson(_eventsTracked.back().values)}}));
    if (records.empty()) return;
    post(records, Gzip::IfWanted, [this, records](Answer answer) {
        if (answer == Answer::Taken) return replayCache();
        for (const Value& record : records) cache().add(record);
        cache().flush();
    });
}

// If the collector refuses a group, the first record of the group is sent alone, and the next ones as a group
// again. A record that is refused alone is dropped, because it would block all others for ever.
void AnalyticsLoaders::replayCache() {
    const std::vector<Value> group = firstGroupOf(cache().records(), _oneByOne ? 1 : _maxEvents);
    if (group.empty() || std::exchange(_replaying, true)) return;
    post(group, Gzip::Never, [this, count = group.size()](Answer answer) {
        _replaying = false;
        _oneByOne = answer == Answer::Refused && count > 1;
        if (answer == Answer::None) return;
        if (_oneByOne) return replayCache();
        if (answer == Answer::Refused) LOG.warn("The collector refuses a record; it is given up");
        cache().removeFirst(count);
        cache().flush();
        replayCache();
    });
}

void AnalyticsLoaders::post(const std::vector<Value>& records, Gzip gzip,
                            rt::Function<void(Answer)> answered) {
    std::string form;
    for (const Value& record : records) form += (form.empty() ? "" : "&") + fieldOf(record);
    rt::HttpRequest wanted{
        .url = _sender.url + "process_queue.php?application_cd=" + rt::urlEncode(_sender.appId) +
               "&user_dttm=" + records.front()["currentTime"].toString("0") +
               "&user_cd=" + rt::urlEncode(_sender.userId) + "&judi=" + rt::urlEncode(_judiId),
        .body = form,
        .headers = {{"Content-Type", "application/x-www-form-urlencoded"}}};
    if (gzip == Gzip::IfWanted && _compressRequests && form.size() >= GZIP_MIN_LENGTH) {
        wanted.body = rt::gzip(form);
        wanted.headers.push_back({"Content-Encoding", "gzip"});
    }
    request(std::move(wanted)).then([answered = std::move(answered)](const rt::HttpResponse& response) {
        answered(answerOf(response));
    });
}

}  // namespace game
