// The end of a team round
//
// At the end of the round this object requests the final standings from the server. When they have arrived,
// the round is no longer valid and EventTeamTimesUpPopup opens. The popup starts the payment of the
// round's prize, and then tells the server. After that it requests a new group, and the next round begins.
// Each of these steps can be interrupted and repeated: the key of the claim names the round, so no round is
// paid twice. The last round is paid as the event's final prize.
#pragma once
#include "features/events/RoundFlowManager.h"
#include "features/rewards/UnseenPrizes.h"

namespace game {

struct AboutEvent;
struct TrackedTeams;

class TeamVsTeamFlowManager : public RoundFlowManager {
public:
    using RoundFlowManager::RoundFlowManager;

    // The player's prize for their group's round. Empty if they have no score, or have already been paid.
    static Rewards rewardsOfTheRound(const EventDef&);
    static void beforeTheGroupChanges(const EventDef&);  // pays the old group's round, if it is over
    static std::string claimOfTheRound(const EventDef&);
    static TrackedTeams tracked(const EventDef&);

    int getGroupIndex(std::string_view groupId) const;
    bool isRoundValid() const;
    void closeRound();  // call it again until "rewardsClaimConfirmation" is sent
    void resetValuesForNewRound();
    void showRewards() const { UnseenPrizes::show(_claimToShow); }
    bool hasRewardsToShow() const;

    bool timesUpShown = false;

private:
    void build() override;
    void finishCurrentRound() override;
    EventDef* event() const;  // null if it has no teams or no rounds
    void onGroupUpdated();
    void placeLevels();
    void payRound();
    void tell(const rt::Message<AboutEvent>&) const;

    std::string _claimToShow;
    bool _isClosing = false;
};

}  // namespace game
