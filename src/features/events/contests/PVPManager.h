#pragma once
#include "services/ServicesManager.h"

namespace game {

struct EventDef;

// Sends the requests of collection events. A failed request is retried five times, with growing pauses; then
// the event goes on without the server. When a group arrives, this sends "groupUpdated", and
// Contests::processUsers uses the new data.
class PVPManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PVPManager";
    static constexpr int RETRIES = 5;
    static PVPManager& instance() { return Singleton::service<PVPManager>(); }

    void initPVP(const EventDef&);  // joins the event's group, if the server lists the event
    void getGroup(const std::string& eventId) { send(Request::Group, eventId); }
    void updatePvpScore(const EventDef&);
    void ackReward(const EventDef&);

private:
    enum class Request { Events, Group, Score, Acknowledge };
    void send(Request, const std::string& eventId, int failures = 0);

    std::map<std::pair<Request, std::string>, rt::Handle> _retries;
};

}  // namespace game
