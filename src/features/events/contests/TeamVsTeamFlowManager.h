// The end of a team round
//
// The clock notices it and asks the server for the final standings. With those in, the round is no longer
// valid and EventTeamTimesUpPopup comes: it has the round paid, under a key of its own, and only then
// acknowledged. The server now gives a new group, and with that the next round begins. Any of these steps may
// be cut short and taken again; the last round is paid as the event's final prize.
#pragma once
#include "features/events/RoundFlowManager.h"
#include "features/rewards/UnseenPrizes.h"

namespace game {

struct AboutEvent;
struct TrackedTeams;

class TeamVsTeamFlowManager : public RoundFlowManager {
public:
    using RoundFlowManager::RoundFlowManager;

    // What the round of the player's group pays as things stand: nothing without a score, or once it is paid.
    static Rewards rewardsOfTheRound(const EventDef&);
    static void beforeTheGroupChanges(const EventDef&);  // pays the old group's round, if it is over
    static std::string claimOfTheRound(const EventDef&);
    static TrackedTeams tracked(const EventDef&);

    int getGroupIndex(std::string_view groupId) const;
    bool isRoundValid() const;
    void closeRound();  // repeat until "rewardsClaimConfirmation" is sent
    void resetValuesForNewRound();
    void showRewards() const { UnseenPrizes::show(_claimToShow); }
    bool hasRewardsToShow() const;

    bool timesUpShown = false;

private:
    void build() override;
    void finishCurrentRound() override;
    EventDef* event() const;  // none if it has no teams or no rounds
    void onGroupUpdated();
    void placeLevels();
    void payRound();
    void tell(const rt::Message<AboutEvent>&) const;

    std::string _claimToShow;
    bool _isClosing = false;
};

}  // namespace game
