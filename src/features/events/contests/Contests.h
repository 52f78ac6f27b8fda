// How a contest keeps up with the server
//
// An event's module (EventPvpModule, EventTvtModule, EventLeaderboardModule, EventFakePvpDef) holds its
// settings and the standings as last heard, and is copied with the event. Whatever is under way lives here,
// by the event's id: one Versus for each group and one EventLeaderboard for each board. They write the
// answers into the module and say so on the bus, with {id}.
//
// Scores are never passed as arguments: the client reads them from the saved state. So save first, then send
// the request; a score that was earned offline goes with the next one. A final prize is claimed on the
// device, under one key for all popups that offer it (EventRewardManager), and only then acknowledged; that
// message may reach the server late, twice or never, and nothing is paid again.
#pragma once
#include "features/events/EventDef.h"
#include "runtime/clock/TimeSource.h"
#include "services/ServicesManager.h"

namespace game {

namespace gs {
class AsyncOpLeaderboardManager;
class AsyncOpPVPEventManager;
}  // namespace gs
class EventLeaderboard;

class Contests : public rt::Object {
public:
    static constexpr rt::Name NAME = "Contests";
    using Answer = std::function<void(const rt::Value&)>;
    static Contests& instance() { return Singleton::service<Contests>(); }
    static gs::AsyncOpPVPEventManager& versusClient();
    static gs::AsyncOpLeaderboardManager& boardsClient();
    static rt::Milliseconds pauseAfter(int failures);  // 5 seconds after the first, doubling to 5 minutes

    // Fetch the server's lists. Without a server the callback is never called.
    void getEvents(Answer);
    void getLeaderboards(Answer);

    // ---- versus and teams. Requests go once a second; one that comes sooner waits for its turn ----
    void getGroup(const EventDef&);
    void updateScore(const EventDef&);
    void calculateRewards(const EventDef&);
    void ackReward(const EventDef&);
    void claimReward(const EventDef&);

    // ---- leaderboards. The first two only register it with GSLeaderboardsManager ----
    void fetchTopUsers(const EventDef&);
    void updateUser(const EventDef&);
    void getRewards(const EventDef&);

    // ---- collection events ----
    void initPVP(const EventDef&);
    GSUsers processUsers(const EventDef&);  // with the group as last received
    void calculateFinalRewards(const EventDef&);

    // Of any kind, once its prize has been shown: pays what is left, and tells the server.
    void processFinalRewards(const EventDef&);
    void forgetResult(const EventDef&);  // of an end that was taken back: the next one asks anew
    static std::string markOfTheEnd(const EventDef&);  // among the claimed goals once the player has seen it

private:
    class Versus;
    Versus& versusOf(const EventDef&);
    EventLeaderboard& boardOf(const EventDef&);

    std::map<std::string, rt::Ref<Versus>> _groups;
    std::map<std::string, rt::Ref<EventLeaderboard>> _boards;
};

}  // namespace game
