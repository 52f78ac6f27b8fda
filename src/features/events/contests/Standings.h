#pragma once
#include "features/events/contests/GSUserInfo.h"
#include "features/events/modules/EventModule.h"

namespace game {

// A contest's goals, with the rewards that the player would get for them now. A goal keeps its address when
// its rewards change.
class ValidatedGoals {
public:
    void set(std::vector<EventGoalDef> written);
    const std::vector<EventGoalDef>& get() const;

private:
    std::vector<EventGoalDef> _written;
    mutable std::vector<EventGoalDef> _validated;
    mutable std::optional<std::string> _mask;
};

// What the modules of all contests share: the players' ranks, and the rewards for scores and ranks.
struct Standings : EventModule {
    std::optional<GSUserInfo> user;       // no value until the player's rank is known
    GSUsers users;                        // best first
    std::vector<int> rankPlacement;       // the last rank of each tier
    std::vector<float> positions;         // x of both ends of the progress bar in the popup after a win
    std::optional<Rewards> finalRewards;  // no value until the result is known

    const std::vector<EventGoalDef>& milestoneRewards() const { return _milestones.get(); }
    virtual Rewards getRewardsForRank(int rank) const;
    std::vector<int> tierBounds() const;  // `rankPlacement`, best tier first
    std::optional<std::size_t> tierOf(int rank) const;

    static const rt::FieldList& fields();

protected:
    // Reads the server's table: [{<scoreKey>, rewards}].
    void readMilestones(const rt::Value& table, std::string_view scoreKey, std::string_view idPrefix);
    ValidatedGoals _milestones;
    rt::Value _rankTable;  // the server's [{from, to, rewards}], where `to` is exclusive
};

Rewards validatedRewards(const rt::Value& asTheServerWritesThem);

}  // namespace game
