#include "features/events/contests/BattleRoyalRoundsFlowManager.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/contests/Contests.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"

namespace game {

static int eliminatedAfter(int lastRound, const EventDef& league, int groupSize) {
    const std::vector<RoundDef>& rounds = league.roundsModule->rounds;
    const bool isSmall = groupSize <= league.pvp->minAmountOfPlayers;
    int count = 0;
    for (std::size_t i = 0; int(i) <= lastRound && i < rounds.size(); ++i)
        count = (isSmall ? rounds[i].disqualifyLessDef : rounds[i].disqualifyDef)
                    .eliminatedAfter(count, groupSize);
    return count;
}

void BattleRoyalRoundsFlowManager::markUsers(const EventDef& league, GSGroupData& group) {
    if (!league.roundsModule || !league.pvp) return;
    const int round = league.roundsModule->getRoundIndex(EventClock::now()), size = int(group.users.size());
    group.setDisqualifyUsers(eliminatedAfter(round - 1, league, size), eliminatedAfter(round, league, size));
}

int BattleRoyalRoundsFlowManager::getRoundIdOfDisqualifiedUser() const {
    const EventDef* league = Singleton::eventManager().getConfiguredEvent(_eventId);
    if (!rounds() || !league->pvp || !league->pvp->user) return -1;
    const int running = rounds()->getRoundIndex(EventClock::now());
    const int rank = league->pvp->user->rank, size = int(league->pvp->users.size());
    if (rank == 0) return running;
    for (int round = 0; round <= running; ++round)
        if (rank >= size - eliminatedAfter(round, *league, size)) return round;
    return -1;
}

void BattleRoyalRoundsFlowManager::build() {
    RoundFlowManager::build();
    on(bus(), NotificationType::GROUP_UPDATED, [this](const AboutEvent& event) {
        const EventDef* league = Singleton::eventManager().getConfiguredEvent(_eventId);
        if (event.id == _eventId && league && league->pvp && league->pvp->realResponse &&
            std::exchange(_awaitsStandings, false))
            bus().send(NotificationType::WEEKEND_LEAGUE_ROUND_FINISHED);
    });
}

void BattleRoyalRoundsFlowManager::finishCurrentRound() {
    const int ended = rounds()->previousRound();
    RoundFlowManager::finishCurrentRound();
    EventDef* league = Singleton::eventManager().editEvent(_eventId);
    if (std::exchange(_finishedRound, ended) == ended || !league->pvp || league->pvp->finalRewards) return;
    const bool isOver = EventClock::now() >= league->endTime;
    if (isOver && !league->tookPart()) return;  // there is no prize to request
    _awaitsStandings = true;
    league->pvp->realResponse = false;
    isOver ? Contests::instance().calculateRewards(*league)
           : Contests::instance().updateScore(*league);  // the response ends the round
}

}  // namespace game
