// How a contest synchronises with the server
//
// An event's module (EventPvpModule, EventTvtModule, EventLeaderboardModule, EventFakePvpDef) holds its
// settings and the last known standings, and is copied with the event. Everything about running requests is
// kept here, by event id: one Versus for each group and one EventLeaderboard for each board. They write the
// responses into the module. For each new group or prize they send a message with the event's id.
//
// Scores are never passed as arguments: the client reads them from the saved state. So save first, then send
// the request; a score that was earned offline is sent with the next one. A final prize is claimed on the
// device, with the same key in all popups that offer it (EventRewardManager). Only then is the server told.
// Even if that message arrives late, twice or never, nothing is paid again.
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
    static rt::Milliseconds pauseAfter(int failures);  // from 5 seconds up to 5 minutes

    // Fetch the server's lists. Without a server the callback is never called.
    void getEvents(Answer);
    void getLeaderboards(Answer);

    // ---- versus and teams. Each event sends its requests in batches, at most one a second ----
    void getGroup(const EventDef&);
    void updateScore(const EventDef&);
    void calculateRewards(const EventDef&);
    void ackReward(const EventDef&);
    void claimReward(const EventDef&);

    // ---- leaderboards. The first two functions only register the board with GSLeaderboardsManager ----
    void fetchTopUsers(const EventDef&);
    void updateUser(const EventDef&);
    void getRewards(const EventDef&);

    // ---- collection events ----
    void initPVP(const EventDef&);
    GSUsers processUsers(const EventDef&);  // uses the last received group
    void calculateFinalRewards(const EventDef&);

    // For a contest of any kind, after the player has seen the final prize. Pays any prizes that are still
    // owed, and tells the server.
    void processFinalRewards(const EventDef&);
    void forgetResult(const EventDef&);  // for a resumed event: its next end requests a new result
    static std::string markOfTheEnd(const EventDef&);  // in `claimedGoals` once the player has seen the end

private:
    class Versus;
    Versus& versusOf(const EventDef&);
    EventLeaderboard& boardOf(const EventDef&);

    std::map<std::string, rt::Ref<Versus>> _groups;
    std::map<std::string, rt::Ref<EventLeaderboard>> _boards;
};

}  // namespace game
