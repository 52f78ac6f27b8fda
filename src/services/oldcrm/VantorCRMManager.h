// The older client of the campaign server
//
// This client fetches all campaigns at once, in a list for each trigger, and chooses one itself. A campaign
// that it returns is removed from its list, or moved to the end if it may be offered again in this run. Today
// the game's campaigns come from gs/crm/, and nothing starts this client.
#pragma once
#include "runtime/core/EventDispatcher.h"

#include <deque>
#include <map>

namespace game {

namespace VantorCRMEvent {
constexpr rt::Message<> INIT_SUCCESS{"VantorCRM.init_success"};
constexpr rt::Message<> INIT_FAILURE{"VantorCRM.init_failure"};
constexpr rt::Message<> AVAILABLE{"VantorCRM.available"};
}  // namespace VantorCRMEvent

class VantorCRMManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "VantorCRMManager";
    static VantorCRMManager& instance();

    struct Settings {
        std::string gameId, userId;
        std::string platform, size, version;  // may be empty
        bool staging = false;
        std::int64_t timeout = 0;    // ms without a response; 0 means 2500
        rt::Value additionalParams;  // parameters of the fetch
    };
    void init(Settings);  // INIT_SUCCESS or INIT_FAILURE follows

    // Until the campaigns have arrived, these functions throw a LoadError, except `markEventShown`.
    // `checkForEvent` returns a campaign in the server's form, with its trigger as "eventTypeId", or null.
    rt::Value checkForEvent(const std::string& eventTypeId);
    rt::Value checkForEvents(const std::string& eventTypeId);  // {carousel, events}, with all valid campaigns
    void markEventCompletion(const rt::Value& event);
    void markEventShown(const rt::Value& event);

private:
    using Campaigns = std::deque<rt::Value>;
    struct Shown {
        int count = 0;
        std::int64_t ts = 0;  // seconds
    };

    void onFetched(const std::string& body);
    void requireInit(const char* purpose) const;
    bool checkEventValid(const rt::Value& campaign, Campaigns& list);
    void report(std::string_view operation, std::string_view field, const rt::Value& value);
    std::string address(std::string_view operation) const;

    Settings _settings;
    std::map<std::string, Campaigns> _events;
    rt::Value _eventsSeen = rt::Value::object(), _carouselInfo;
    std::map<std::string, Shown> _shownEvents;
    bool _initComplete = false;
    rt::Scope _fetching{*this};
};

}  // namespace game
