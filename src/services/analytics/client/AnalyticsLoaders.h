// How the analytics are sent
//
// A session's start, its end and each batch of events are one POST each. Of the response, only the status is
// read. The records of a failed request go into the cache on the device. No timer sends them again: after the
// next request that succeeds, the cache is sent in groups. A record leaves the cache when the server accepts
// it. If the server refuses a group, the first record of the group is sent again, alone. A cached record
// that is refused alone is dropped.
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

struct Events {
    std::string id;
    rt::Value values;
};

class AnalyticsLoaders : public rt::Object {
public:
    static constexpr rt::Name NAME = "AnalyticsLoaders";
    static constexpr std::size_t GZIP_MIN_LENGTH = 200;
    using Seconds = std::int64_t;  // since 1970

    struct Sender {
        std::string url, appId, userId, library_cd;
    };

    void setMaxEvents(int count) { _maxEvents = count; }  // cached events per request
    void setCompressRequests(bool on) { _compressRequests = on; }

    // If less than a minute has passed since the previous session ended, that session is continued: events
    // are posted, but no second start or end.
    void startSessionLoader(const Sender&, rt::Value startValues);
    void endSessionLoader(const rt::Value& endValues);
    bool getSessionRecord() const { return _forget_session; }  // true if the previous session was continued

    void addEvent(Events event) { _eventsTracked.push_back(std::move(event)); }
    std::vector<Events>& getEventsTracked() { return _eventsTracked; }
    void innerTrackEvent();  // posts the queue

    enum class Answer { Taken, Refused, None };

private:
    enum class Gzip { IfWanted, Never };

    void post(const std::vector<rt::Value>& records, Gzip, rt::Function<void(Answer)>);
    void postSession(std::string_view sessionType, rt::Value values);
    void replayCache();

    Sender _sender;
    std::string _judiId;
    Seconds _startSessionDate = 0, _lastSessionId = 0, _lastEndTime = 0;
    bool _forget_session = false, _compressRequests = false, _replaying = false, _oneByOne = false;
    int _eventCount = 0, _maxEvents = 5;
    std::vector<Events> _eventsTracked;
};

}  // namespace game
