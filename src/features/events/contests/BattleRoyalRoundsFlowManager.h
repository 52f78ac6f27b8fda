#pragma once
#include "features/events/RoundFlowManager.h"

namespace game {

struct GSGroupData;

// The league: one group, whose last players are eliminated at the end of each round. Only the server decides
// who that is, so "weekendLeagueRoundFinished" is sent, once, when its standings of a round's end are in.
class BattleRoyalRoundsFlowManager : public RoundFlowManager {
public:
    using RoundFlowManager::RoundFlowManager;

    static void markUsers(const EventDef&, GSGroupData&);  // marks the eliminated players and those in danger
    // The first round that the player's rank would not survive; the running one for the leader; or -1.
    int getRoundIdOfDisqualifiedUser() const;

private:
    void build() override;
    void finishCurrentRound() override;

    int _finishedRound = -1;
    bool _awaitsStandings = true;  // a round may have ended before this run
};

}  // namespace game
