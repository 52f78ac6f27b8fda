#pragma once
#include "features/events/RoundFlowManager.h"

namespace game {

struct GSGroupData;

// The league: one group, whose last players go home at the end of each round. Only the server's word settles
// who that is, so "weekendLeagueRoundFinished" is sent, once, when its standings of a round's end are in.
class BattleRoyalRoundsFlowManager : public RoundFlowManager {
public:
    using RoundFlowManager::RoundFlowManager;

    static void markUsers(const EventDef&, GSGroupData&);  // those who are out, and those who would be next
    // The first that the player would not survive as things stand; the running one for the leader; or -1.
    int getRoundIdOfDisqualifiedUser() const;

private:
    void build() override;
    void finishCurrentRound() override;

    int _finishedRound = -1;
    bool _awaitsStandings = true;  // a round may have ended before this run
};

}  // namespace game
