#pragma once
#include "features/events/RoundFlowManager.h"

namespace game {

struct GSGroupData;

// The league: one group, whose lowest-ranked players are eliminated at the end of each round. The final
// standings come from the server, so "weekendLeagueRoundFinished" is not sent before they have arrived.
class BattleRoyalRoundsFlowManager : public RoundFlowManager {
public:
    using RoundFlowManager::RoundFlowManager;

    static void markUsers(const EventDef&, GSGroupData&);  // marks players who are eliminated or in danger
    // The round that eliminates the player's present rank: an earlier one or the current one. Returns -1 if
    // none does. The leader is never eliminated, but gets the prize of the current round, so that round is
    // returned.
    int getRoundIdOfDisqualifiedUser() const;

private:
    void build() override;
    void finishCurrentRound() override;

    int _finishedRound = -1;
    bool _awaitsStandings = true;  // true at first, as a round may have ended while the game was closed
};

}  // namespace game
