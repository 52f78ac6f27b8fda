#pragma once
#include "features/events/RoundFlowManager.h"

namespace game {

struct GSGroupData;

// The league: one group, whose last players are eliminated at the end of each round. Only the server decides
// who is eliminated, so "weekendLeagueRoundFinished" is only sent when the round's final standings have
// arrived.
class BattleRoyalRoundsFlowManager : public RoundFlowManager {
public:
    using RoundFlowManager::RoundFlowManager;

    static void markUsers(const EventDef&, GSGroupData&);  // marks players who are eliminated or in danger
    // The first round that eliminates the player's rank; for the leader the current round; -1 if there is
    // none.
    int getRoundIdOfDisqualifiedUser() const;

private:
    void build() override;
    void finishCurrentRound() override;

    int _finishedRound = -1;
    bool _awaitsStandings = true;  // true at first, as a round may have ended before this run
};

}  // namespace game
