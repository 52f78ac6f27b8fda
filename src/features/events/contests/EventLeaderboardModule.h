#pragma once
#include "features/events/contests/Standings.h"

namespace game {

// The top of an event's leaderboard and the player's entry, as last received (see EventLeaderboard).
struct EventLeaderboardModule : Standings {
    rt::Value leaderboard;  // the server's entry for this board, with its prizes
    int endScore = -1;      // the first player with this score ends the contest
    bool fastCalculate = false;
    bool hasEnded = false;
    int groupSize = 0;

    const GSUserInfo* topUser() const { return users.empty() ? nullptr : &users.front(); }
    bool knowsThePlayer() const { return user && user->id != LOADING; }
    void setUserDummy();  // a placeholder until the server has responded

    void belongTo(const EventDef&);
    void readGroupData(const rt::Value&, std::string_view eventId);
    rt::Value getJSONGroupData(std::string_view eventId) const;

    static const rt::FieldList& fields();

private:
    static constexpr const char* LOADING = "User's loading...";
};

}  // namespace game
